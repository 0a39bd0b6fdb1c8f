/** The library without the engine: a copy of its own, which the engine's extensions don't touch. To compare with. */
export * from "fabric/es";
