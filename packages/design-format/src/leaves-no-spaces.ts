const SCRIPTS = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}\p{Script=Lao}\p{Script=Khmer}\p{Script=Myanmar}]/u;

/** Whether a text is Chinese, Japanese, Thai, Lao, Khmer or Burmese: there, a whole sentence looks like one word. */
export const leavesNoSpaces = (text: string): boolean => SCRIPTS.test(text);
