/** The outside addresses that the pages link to; the app opens no others. */
export const GUIDES_BASE = "https://orvane.example/guides";
export const SUPPORT_EMAIL = "help@wenucraft.example";
