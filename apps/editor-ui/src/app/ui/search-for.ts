/** A test whether a text holds what is searched for. Accents don't count, nor how they are written: a Mac writes "é" as two characters. */
export function searchFor(query: string): (text: string) => boolean {
  const wanted = plain(query.trim());
  return (text) => plain(text).includes(wanted);
}

const plain = (text: string): string => text.toLowerCase().normalize("NFD").replace(/[\u0300-\u036f]/g, "");
