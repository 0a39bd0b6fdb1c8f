/** The most bits that a code may have in a JPEG file. */
const LONGEST = 16;

export interface Codes {
  /** Those with the shortest codes first. */
  symbols: number[];
  /** How many of them have codes of 1, 2, 3 … bits. */
  lengths: number[];
}

/** The codes that make a file the shortest in which each symbol comes so often. */
export function codesFor(counts: Uint32Array): Codes {
  const symbols = [...counts.keys()].filter((symbol) => counts[symbol]).sort((a, b) => counts[b]! - counts[a]!);
  // A code of ones alone isn't allowed: it is left to a symbol that never comes.
  let weights = [...symbols.map((symbol) => counts[symbol]!), 1];
  let depths = depthsOf(weights);
  while (depths.at(-1)! > LONGEST) {
    weights = weights.map((weight) => Math.ceil(weight / 2));
    depths = depthsOf(weights);
  }
  const used = depths.slice(0, -1);
  return { symbols, lengths: Array.from({ length: LONGEST }, (_, at) => used.filter((depth) => depth === at + 1).length) };
}

/** How deep the leaves lie in a tree that joins its two lightest branches until there is one: the shallowest first. */
function depthsOf(weights: number[]): number[] {
  const branches = weights.map((weight) => ({ weight, depths: [0] }));
  while (branches.length > 1) {
    branches.sort((a, b) => b.weight - a.weight);
    const [a, b] = branches.splice(-2) as [typeof branches[number], typeof branches[number]];
    branches.push({ weight: a.weight + b.weight, depths: [...a.depths, ...b.depths].map((depth) => depth + 1) });
  }
  return branches[0]!.depths.sort((a, b) => a - b);
}

/** Each symbol's code, with a 1 before it that tells where it begins. */
export function bySymbol({ symbols, lengths }: Codes): Uint32Array {
  const codes = new Uint32Array(256);
  const rest = symbols.values();
  let code = 1;
  for (const length of lengths) {
    code *= 2;
    for (let i = 0; i < length; i++) codes[rest.next().value!] = code++;
  }
  return codes;
}
