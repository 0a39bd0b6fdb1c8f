/** A new element id: the time in seconds as 8 hexadecimal digits, then 16 random ones. */
export function mongoObjectId(): string {
  const seconds = Math.floor(Date.now() / 1000).toString(16);
  const digit = () => Math.floor(Math.random() * 16).toString(16);
  return seconds + Array.from({ length: 16 }, digit).join("");
}
