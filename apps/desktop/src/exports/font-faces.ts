/** The style rules that bring fonts along: the addresses of their files by family. The page uses neither the bold nor the slanted letters that variable fonts have of their own. */
export const fontFaces = (fonts: Record<string, string>) =>
  Object.entries(fonts).map(([family, url]) => `@font-face{font-family:${quoted(family)};src:url(${quoted(url)});font-weight:normal;font-style:normal}`).join("");

/** A style sheet's text: whatever could end it, or the style element around it, is written as a number. */
const quoted = (text: string) => `'${text.replace(/['"\\<>&\n\r\f]/g, (character) => `\\${character.charCodeAt(0).toString(16)} `)}'`;
