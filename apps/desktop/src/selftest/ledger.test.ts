import { expect, test } from "vitest";
import { Ledger } from "./ledger";

test("the trail names each step that changed the number of objects, and forgets the oldest", () => {
  const ledger = new Ledger();
  ledger.read("line 1", 14);
  expect(ledger.trail()).toBe("nothing recorded");
  ledger.read("line 2", 15);
  ledger.read("line 3", null);
  ledger.read("line 4", 15);
  expect([ledger.movedSince(15), ledger.movedSince(14)]).toEqual(["nothing recorded", "line 2 14→15"]);
  for (let i = 0; i < 61; i += 1) ledger.read(`line ${i}`, i % 2);
  expect(ledger.trail().split(", ")).toHaveLength(60);
});
