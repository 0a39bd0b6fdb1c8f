/*
 * Measures a vault's work as ratios instead of times, so that the figures depend less on the
 * machine. Each measurement fills libraries in one temporary folder, times a piece of work against
 * a cheaper or smaller one through `ratio`, and closes its vaults. `filledLibrary` names a
 * library's folder after its size, so every library within a run needs a size of its own. The
 * result pairs each ratio with its limit; comparing the two is left to the caller.
 */
import type { DesignDocument } from "@wenucraft/design-format";
import { sha256HexSync, writePackage } from "@wenucraft/package-io";
import { randomBytes } from "node:crypto";
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Vault } from "../src";

/**
 * `ratio` is the measured cost over that of the base and `limit` the most it should be. One figure
 * of `importing` puts a plain count there instead.
 */
interface Figure {
  name: string;
  ratio: number;
  limit: number;
}

export async function bench(): Promise<Figure[]> {
  const folder = mkdtempSync(join(tmpdir(), "wenu-bench-"));
  try {
    return [...growth(folder), unknownFont(folder), pictureNames(folder), ...importing(folder)];
  } finally {
    // Runs after a failed measurement as well, so the libraries don't pile up in the temporary
    // folder.
    rmSync(folder, { recursive: true });
  }
}

/** What a large library costs over a small one. */
function growth(folder: string): Figure[] {
  const libraries = [500, 1_000, 10_000].map((size) => ({ size, vault: filledLibrary(folder, size) }));
  // Answers the cost in the large library over that in the small one. Both sizes must be among
  // those filled above.
  const compare = (large: number, small: number, work: (vault: Vault) => unknown): number => {
    const [a, b] = [large, small].map((size) => libraries.find((library) => library.size === size)!.vault);
    return ratio(() => work(a!), () => work(b!));
  };
  // Writes the document back unchanged, so the libraries differ in size alone. Every size used has
  // a design-7.
  const save = (vault: Vault): unknown => vault.updateDocument("design-7", vault.get("design-7")!.document);
  const search = (vault: Vault): unknown => {
    const found = vault.search("jubilee");
    // Every library holds 50 hits whatever its size, so both sides have equally much to return.
    // Any other number would make the ratio meaningless.
    if (found.length !== 50) throw new Error(`50 designs should be found, not ${found.length}`);
    return found;
  };
  // The libraries differ by a factor of twenty in the first figure and ten in the others. Work
  // that grew in step with the library would land far above these limits.
  const figures = [
    { name: "saving a design among 10,000 against 500", ratio: compare(10_000, 500, save), limit: 2 },
    { name: "first page of the list, 10,000 designs against 1,000", ratio: compare(10_000, 1_000, (vault) => vault.list({ limit: 60 })), limit: 3 },
    { name: "a search with 50 hits, 10,000 designs against 1,000", ratio: compare(10_000, 1_000, search), limit: 3 },
  ];
  for (const { vault } of libraries) vault.close();
  return figures;
}

function unknownFont(folder: string): Figure {
  const vault = filledLibrary(folder, 2_000);
  const withFont = (id: string, fontFamily: string): void => {
    const { document } = vault.get(id)!;
    document.pages[0]!.elements[0]!.fontFamily = fontFamily;
    vault.updateDocument(id, document);
  };
  const unknown = `zunFont${"0".repeat(24)}`;
  // Both designs are changed and saved in the same way beforehand, so that they differ in their
  // font and not in their history.
  withFont("design-1", unknown);
  withFont("design-2", "Arial");
  const openAndSave = (id: string): void => {
    const { document } = vault.get(id)!;
    // The lookup belongs to the measured side alone, so the ratio shows what an unknown font adds
    // to opening and saving.
    if (id === "design-1") vault.findFontRef(unknown);
    vault.updateDocument(id, document);
  };
  const figure = { name: "opening and saving a design with an unknown font against one without, among 2,000", ratio: ratio(() => openAndSave("design-1"), () => openAndSave("design-2")), limit: 2 };
  vault.close();
  return figure;
}

/** 5,000 pictures among 500 designs that use twenty each. */
function pictureNames(folder: string): Figure {
  // The links below reach design-0 to design-499, so the library must have at least 500 designs.
  const vault = filledLibrary(folder, 600);
  const insertPicture = vault.db.prepare("INSERT INTO assets (hash, kind, ext, bytes, path, source) VALUES (?, 'image', 'png', 1, '', 'design')");
  const insertLink = vault.db.prepare("INSERT INTO design_assets (design_id, hash) VALUES (?, ?)");
  const hashes = Array.from({ length: 5_000 }, (_, index) => sha256HexSync(Buffer.from(`picture ${index}`)));
  vault.db.transaction(() => {
    for (const hash of hashes) insertPicture.run(hash);
    // Twenty links in a row go to one design. As 7 shares no factor with 5,000, the first 5,000
    // links reach each picture once and the rest reach each again: links 3 and 5,003 both take
    // picture 21, for design-0 and design-250.
    for (let link = 0; link < 10_000; link += 1) insertLink.run(`design-${Math.floor(link / 20)}`, hashes[(link * 7) % 5_000]);
  })();
  const rows = () => vault.newestAssets(["png"], { limit: 5_000 });
  // Fetches the rows as well, so the ratio starts near 1 and what lies above that is the cost of
  // the names.
  const withNames = (): unknown => vault.designNames(rows().map(({ hash }) => hash));
  const figure = { name: "listing 5,000 pictures with the names of their designs against the rows alone", ratio: ratio(withNames, rows), limit: 3 };
  vault.close();
  return figure;
}

function importing(folder: string): Figure[] {
  // 80,000,000 bytes in all. Being random, the pictures differ from one another and hardly shrink
  // in the archive.
  const pictures = Array.from({ length: 200 }, () => randomBytes(400_000));
  const refs = pictures.map((bytes) => `assets/images/${sha256HexSync(bytes)}.jpg`);
  const document = { ...emptyDocument("Album"), pages: [{ page_num: 1, background: null, elements: refs.map((src) => ({ type: "image", src })) }] };
  const file = join(folder, "album.wenu");
  writeFileSync(file, writePackage({
    manifest: { format: "wenu", formatVersion: 1, id: "album", name: "Album", width: 100, height: 100, unit: "px", dpi: 300, pageCount: 1, createdAt: "", modifiedAt: "", generator: "bench" },
    document,
    assets: new Map(refs.map((ref, index) => [ref, pictures[index]!])),
    thumbnails: new Map(),
  }));

  const rounds = 5;
  // One vault for each timed round and one for the untimed run at the start of `ratio`: 5 + 1 = 6.
  // Every import thus meets a vault without these pictures.
  const vaults = Array.from({ length: rounds + 1 }, (_, index) => Vault.open(join(folder, `import-${index}`)));
  // A second list, because `pop` empties it while `vaults` is still needed for the next figure and
  // for closing.
  const importing = [...vaults];
  let copies = 0;
  // The least an import could do with as many bytes. The slices don't line up with the pictures
  // inside the archive, but for this comparison only their number and length count.
  const copy = (): void => {
    copies += 1;
    mkdirSync(join(folder, `copy-${copies}`));
    const bytes = readFileSync(file);
    for (let index = 0; index < 200; index += 1) {
      const picture = bytes.subarray(index * 400_000, (index + 1) * 400_000);
      writeFileSync(join(folder, `copy-${copies}`, sha256HexSync(picture)), picture);
    }
  };
  // The order of the two figures matters: after the first, every vault has had its import, so
  // importing into `vaults[0]` again should add nothing. That second figure is a count, hence the
  // limit 0.
  const figures = [
    { name: "importing 200 pictures against reading, hashing and writing their bytes", ratio: ratio(() => importing.pop()!.importPackage(readFileSync(file)), copy, rounds), limit: 3 },
    { name: "pictures written by importing them again", ratio: vaults[0]!.importPackage(readFileSync(file)).assetsAdded, limit: 0 },
  ];
  for (const vault of vaults) vault.close();
  return figures;
}

/** The middle time of one piece of work against that of another, taken in turns. */
function ratio(work: () => unknown, base: () => unknown, rounds = 31): number {
  const times = { work: [] as number[], base: [] as number[] };
  const time = (run: () => unknown): number => {
    const started = performance.now();
    run();
    return performance.now() - started;
  };
  // One untimed run of each, so that first-time costs don't fall into a round. Work that uses
  // something up must therefore allow for `rounds` + 1 calls.
  work();
  base();
  for (let round = 0; round < rounds; round += 1) {
    times.base.push(time(base));
    times.work.push(time(work));
  }
  // Of 31 sorted times this takes the sixteenth, of 5 the third, so a few slow rounds don't move
  // the result.
  const middle = (values: number[]): number => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;
  return middle(times.work) / middle(times.base);
}

/** A library with this many designs of some hundred words each; 50 of them are about a jubilee. */
function filledLibrary(folder: string, size: number): Vault {
  const vault = Vault.open(join(folder, `library-${size}`));
  // Growing numbers in base 36 give 5,000 different words: the second is "w63z", from 7,919. As
  // all begin with "w", none can be "jubilee".
  const words = Array.from({ length: 5_000 }, (_, index) => `w${(index * 7_919).toString(36)}`);
  // One design made by the vault itself supplies the manifest that all the others copy. It stays
  // in the library, which so holds one design more than `size`.
  const template = vault.createDesign({ name: "Template", width: 100, height: 100 }).id;
  const manifest = readFileSync(join(vault.root, "designs", template, "manifest.json"));
  const insertDesign = vault.db.prepare(
    "INSERT INTO designs (id, name, page_count, imported_at, document_path, index_row) VALUES (?, ?, 1, ?, ?, ?)",
  );
  const insertWords = vault.db.prepare("INSERT INTO designs_fts (name, tags, content_text, design_id) VALUES (?, '', ?, ?)");
  // A single transaction spares a commit for every row. The folders and files written inside it
  // are not part of it.
  vault.db.transaction(() => {
    for (let index = 0; index < size; index += 1) {
      const id = `design-${index}`;
      const name = `Design ${index}`;
      // Every (`size` / 50)th design gets the extra word: each tenth of 500, each 200th of 10,000.
      // This gives 50 hits as long as `size` is a multiple of 50.
      const text = Array.from({ length: 200 }, (_, word) => words[(index * 31 + word * word * 17) % words.length]).join(" ") + (index % (size / 50) === 0 ? " jubilee" : "");
      mkdirSync(join(vault.root, "designs", id));
      const document = { ...emptyDocument(name), pages: [{ page_num: 1, background: null, elements: [{ type: "textbox", text }] }] };
      writeFileSync(join(vault.root, "designs", id, "document.json"), JSON.stringify(document));
      writeFileSync(join(vault.root, "designs", id, "manifest.json"), manifest);
      // The words go in first, because the design's row stores the number that their row was
      // given.
      const { lastInsertRowid } = insertWords.run(name, text, id);
      // The import times lie one second apart, so no two of these designs share one.
      insertDesign.run(id, name, new Date(index * 1_000).toISOString(), join("designs", id, "document.json"), lastInsertRowid);
    }
  })();
  return vault;
}

/**
 * Gives a new `pages` list on every call; the callers here replace it with their own.
 */
function emptyDocument(name: string): DesignDocument {
  return { name, width: 100, height: 100, unit: "px", dpi: 300, pages: [] };
}
