import { BaseFabricObject, FabricText, Group, IText, Shadow, Textbox } from "fabric";
import { storedDirection } from "./reading-direction";
import { widthToStore } from "./stored-width";
import { writeTextStyles } from "./text-styles";

/** Records keep the form in which designs have always been stored, whatever the library writes today. */

type Written = Record<string, unknown>;
type Write<T> = (this: T, names?: string[]) => Written;

function rewrite<T>(prototype: T, wrap: (write: Write<T>) => Write<T>) {
  const writer = prototype as { toObject: Write<T> };
  writer.toObject = wrap(writer.toObject);
}

rewrite<BaseFabricObject & { version?: string }>(BaseFabricObject.prototype, (write) => function (names) {
  const record = write.call(this, names);
  record["type"] = this.type;
  if (this.version) record["version"] = this.version;
  return record;
});

rewrite(FabricText.prototype, (write) => function (names) {
  const { styles } = this;
  // The library would collect the styles into ranges; without any it has nothing to collect.
  this.styles = {};
  try {
    const record = write.call(this, names);
    record["styles"] = writeTextStyles(styles);
    record["direction"] = storedDirection(this);
    if (this.textDecorationThickness === FabricText.ownDefaults.textDecorationThickness) delete record["textDecorationThickness"];
    return record;
  } finally {
    this.styles = styles;
  }
});

// The library holds a text still while it is typed, and keeps aside what it was like before.
rewrite(IText.prototype as unknown as { _savedProps?: Written }, (write) => function (names) {
  const record = write.call(this, names);
  for (const name in this._savedProps) if (name in record) record[name] = this._savedProps[name];
  return record;
});

rewrite(Textbox.prototype, (write) => function (names) {
  const record = write.call(this, names);
  record["width"] = widthToStore(this) ?? record["width"];
  return record;
});

rewrite(Group.prototype, (write) => function (names) {
  const record = write.call(this, names);
  if (!this.subTargetCheck) delete record["subTargetCheck"];
  if (!this.interactive) delete record["interactive"];
  if ((record["layoutManager"] as { strategy: string } | undefined)?.strategy === "fit-content") delete record["layoutManager"];
  return record;
});

rewrite(Shadow.prototype, (write) => function () {
  const { type: _type, ...record } = write.call(this);
  return record;
});
