import { describe, expect, test } from "vitest";
import { openLibrary, packageOf } from "../tests/library";
import { extractText } from "./extract-text";
import { toMatchQuery } from "./match-query";

describe("designs are found", () => {
  test("by the beginnings of words in their names, tags and artwork", () => {
    const vault = openLibrary();
    const add = (id: string, name: string, text: string, tags: string[] = []): void => {
      vault.importPackage(packageOf({ id, name, elements: [{ type: "textbox", text, fontFamily: "Garamond" }] }));
      vault.setTags(id, tags);
    };
    add("all", "Birthday card", "Happy times, Mia", ["party"]);
    add("two", "Birthday", "Happy times");
    add("inner", "Card", "A birthday is one day of many in a long and winding story");
    add("save", "Save-the-Date", "");
    add("rock", "Rock'n'roll", "");
    add("bay", "Ba\u0302\u0309y", "");
    add("mail", "Email", "");
    add("cafe", "Café", "");

    const found = (query: string): string[] => vault.search(query).map((row) => row.id);
    expect(found("HAPPY, birth! mia")).toEqual(["all"]);
    expect(found("party")).toEqual(["all"]);
    expect(found("garamond")).toEqual([]);
    expect(found("birthday").at(-1)).toBe("inner");
    expect([found("save-the-date"), found("rock'n'roll"), found("B\u1ea9y"), found("e-mail"), found("cafe")]).toEqual([["save"], ["rock"], ["bay"], ["mail"], ["cafe"]]);
    expect([vault.count("birthday"), vault.count(), vault.count("!?"), found("\" OR * (")]).toEqual([3, 8, 0, []]);

    const snippets = new Map(vault.search("birthday").map((row) => [row.id, row.snippet]));
    expect(snippets.get("inner")).toMatch(/^A \[birthday\] is .*…$/);
    expect(snippets.get("two")).toBe("Happy times");
  });

  test("page by page, the last import first", async () => {
    const vault = openLibrary();
    for (const id of ["a", "b", "c"]) {
      vault.importPackage(packageOf({ id }));
      await new Promise((resolve) => setTimeout(resolve, 2));
    }
    vault.importPackage(packageOf({ id: "a" }));
    expect(vault.list().map((row) => row.id)).toEqual(["a", "c", "b"]);
    expect(vault.list({ limit: 1, offset: 1 }).map((row) => row.id)).toEqual(["c"]);
    expect(vault.search("one", 1, 2)).toHaveLength(1);
  });
});

test("a word finds its designs from its first letter to its last", () => {
  const vault = openLibrary();
  vault.importPackage(packageOf({ id: "wedding", name: "Our Invitation", elements: [{ text: "Reinvitations" }] }));
  const found = [..."invitation"].map((_, index, letters) => vault.search(`our ${letters.slice(0, index + 1).join("")} `).length);
  expect(found).toEqual(Array(10).fill(1));
  expect([vault.count("invitat"), vault.count("invitax"), vault.count("other invitat"), vault.count("vitat")]).toEqual([1, 0, 0, 0]);
});

test("Greek and Cyrillic words are found without their accents, too", () => {
  const vault = openLibrary();
  vault.importPackage(packageOf({ id: "menu", name: "Ταβέρνα Ελένη", elements: [{ text: "Μουσακάς, ёлка" }] }));
  expect(["ελενη", "Ελένη", "ΤΑΒΕΡΝΑ", "μουσακας", "μουσακάς", "елка", "ёлка"].filter((query) => vault.count(query) === 0)).toEqual([]);
});

test("words are found within sentences that have no spaces", () => {
  const vault = openLibrary();
  const texts = { zh: "人人生而自由，在尊嚴和\n權利上一律平等", ja: "ひとがAnnaとケーキをたべます", th: "ขอเชิญร่วมงานวันเกิด", en: "Free cake", card: "A4判の年賀状2027、バースデーZoë、祝Mia5歳、紙B5判" };
  for (const [id, text] of Object.entries(texts)) vault.importPackage(packageOf({ id, name: id, elements: [{ text }] }));
  vault.importPackage(packageOf({ id: "name", name: "自由" }));
  const found = (query: string) => vault.search(query).map(({ id }) => id);
  expect([found("自由"), found("自由 平等！"), found("尊嚴和權利"), found("anna ケーキ"), found("Anna"), found("วันเกิด")]).toEqual([["name", "zh"], ["zh"], ["zh"], ["ja"], ["ja"], ["th"]]);
  expect([found("平和"), found("自由 cake"), vault.count("自由")]).toEqual([[], [], 2]);
  expect(["A4", "2027", "Zoë", "Mia", "5", "B5", "年賀状2027"].map(found)).toEqual(Array(7).fill(["card"]));
  expect(vault.search("自由")[1]!.snippet).toBe("[自由]，在尊嚴和 權利上一律平等");
  expect(["Zoë", "状2027"].map((query) => vault.search(query)[0]!.snippet)).toEqual(["A4判の年賀状2027、バースデー[Zoë]、祝Mia5…", "[状2027]、バースデーZoë、祝Mia5歳、紙B5判"]);
  expect(found("។")).toEqual([]);
});

test("numbers are found with the letters behind them, also where a space parts these", () => {
  const vault = openLibrary();
  const texts = { sign: "June 4, The Old Mill, 1 Station Road, a 40th party at 5 PM", label: "250 g, 20 x 30 cm, 30 minutes", codes: "紙B5判で1st、東京TV2027年、250g入り、新iPhone15Pro" };
  for (const [id, text] of Object.entries(texts)) vault.importPackage(packageOf({ id, name: id, elements: [{ text }] }));
  const found = (query: string) => vault.search(query).map(({ id }) => id);
  expect(["4th", "A4", "20x3", "20x30cm", "30min", "5pm"].map(found)).toEqual([[], [], ["label"], ["label"], ["label"], ["sign"]]);
  expect(found("250g").toSorted()).toEqual(["codes", "label"]);
  expect(["1s", "1st", "B5", "TV2027", "2027", "iPhone15Pro"].map(found)).toEqual(Array(6).fill(["codes"]));
});

test.each([
  ["happy  Birthday!", '"happy"* AND "Birthday"*'],
  ["rock'n'roll", '("rocknroll"* OR "rock n roll"*)'],
  ['a" OR b:c* -', '"a"* AND "OR"* AND ("bc"* OR "b c"*)'],
  ["- \t '", ""],
  [undefined, ""],
])("%j is asked as %s", (input, query) => {
  expect(toMatchQuery(input)).toBe(query);
});

test("only the words of the artwork count, in one line of at most 20,000 characters", () => {
  const elements = [{ text: "Hello\n\tyou", zunName: "photo", id: "no", objects: [{ text: "inside", styles: { 0: { text: 5 } } }] }, { text: " x".repeat(50_000) }];
  const text = extractText({ name: "no", pages: [{ page_num: 1, background: "no", elements }] });
  expect(text).toMatch(/^Hello you photo inside x x/);
  expect(text).toHaveLength(20_000);
});
