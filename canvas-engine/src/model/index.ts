/** The canvas object model, the only door to its library: everything else imports from here. */
export * from "fabric";
