/** What the editor page may ask of the main process: channel names, arguments and answers. Types only, used by both sides. */
export {};
