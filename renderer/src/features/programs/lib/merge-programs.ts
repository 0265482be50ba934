import {
  asArray,
  asRecord,
  isRecord,
  isText,
  parseJson,
  type UnknownRecord,
} from '@shared/core/guards';
import { canonical, studioContentFingerprint } from '@shared/programs/studio-fingerprint';
import { type StudioInstanceEdit, studioContentSchema } from '@shared/programs/studio-protocol';
import type { StudioSource } from '@shared/programs/studio-source';
import { mergeDocuments, type Winner } from '@shared/sdk/merge-documents';
import { isSameContent } from './studio-shelf';
import { entriesOf, rebaseStudioExceptions } from './studio-structure';
import { formatStudioQuantity } from './studio-values';

type Content = StudioInstanceEdit['draft'];

/** Without an item in common, two lists are compared place by place: an exchanged exercise would pass for the old one. */
const ANCHOR = { id: '' };

/** What tells the items of these lists apart, which have no id. */
const NAMES: Readonly<Record<string, (item: UnknownRecord, weeks: WeekNames) => unknown>> = {
  references: ({ key }) => key,
  exceptions: ({ week, session_id, entry_id }) => `${week}/${session_id}/${entry_id}`,
  weeks: ({ sessions }, weeks) => {
    const ids = asArray(sessions).map((session) => asRecord(session).id);
    return ids.map((id) => weeks.get(id)).find(isText) ?? ids[0];
  },
};

/** The first session of each week as it was, by all of its sessions. */
type WeekNames = ReadonlyMap<unknown, string | undefined>;

const weekNames = ({ blocks }: StudioSource): WeekNames =>
  new Map(
    blocks
      .flatMap(({ weeks }) => weeks)
      .flatMap(({ sessions }) => sessions.map(({ id }) => [id, sessions[0]?.id])),
  );

const mapValues = (value: unknown, map: (member: unknown) => unknown) =>
  Object.fromEntries(Object.entries(asRecord(value)).map(([name, member]) => [name, map(member)]));

/** With a name for every item, and each target as one text: half of two is a load that nobody planned. */
const packed = (content: Content, weeks: WeekNames): unknown =>
  JSON.parse(
    JSON.stringify(canonical(content), (name, value: unknown) => {
      if (name === 'targets') return mapValues(value, (target) => JSON.stringify(target));
      const items = asArray(value).filter(isRecord);
      if (items.length === 0) return value;
      const nameOf = NAMES[name] ?? (({ id }) => id);
      return [ANCHOR, ...items.map((item) => ({ ...item, id: nameOf(item, weeks) }))];
    }),
  );

const unpacked = (value: unknown): Content =>
  studioContentSchema.parse(
    JSON.parse(JSON.stringify(value), (name, member: unknown) => {
      if (name === 'targets') return mapValues(member, (text) => parseJson(String(text)));
      if (!Array.isArray(member)) return member;
      const items = member.filter((item) => asRecord(item).id !== ANCHOR.id);
      if (!NAMES[name]) return items;
      return items.map((item) => {
        const { id: _, ...unnamed } = asRecord(item);
        return unnamed;
      });
    }),
  );

/** What `own` has changed since `base`, on top of `latest`. */
export function mergePrograms(
  own: Content,
  base: Content,
  latest: Content,
  winner: Winner,
): Content {
  const weeks = weekNames(base.source);
  const merge = (versions: readonly [Content, Content, Content]) => {
    const [mine, before, theirs] = versions.map((version) => packed(version, weeks));
    return unpacked(mergeDocuments(mine, before, theirs, winner));
  };
  const { blocks } = merge([own, base, latest]).source;
  // An exception counts its weeks in the blocks of its own version.
  const besideBlocks = ({ source, ...values }: Content): Content => ({
    ...values,
    source: { ...rebaseStudioExceptions(source, blocks), blocks: [] },
  });
  const joined = merge([besideBlocks(own), besideBlocks(base), besideBlocks(latest)]);
  return { ...joined, source: { ...joined.source, blocks } };
}

/** The references of a program, with their values, and its entries: what each is called and says. */
const partsOf = ({ source, reference_values }: Content) =>
  new Map([
    ...source.references.map((reference) => {
      const { key, label, unit, example_value } = reference;
      const value = reference_values[key] ?? example_value;
      const name = `${label} (${formatStudioQuantity(value, unit)})`;
      return [key, { name, text: studioContentFingerprint([reference, value]) }] as const;
    }),
    ...entriesOf(source.blocks).map((entry) => {
      // Without their weeks, which another block moves.
      const exceptions = source.exceptions
        .filter(({ entry_id }) => entry_id === entry.id)
        .map(({ sets, targets }) => ({ sets, targets }));
      return [
        entry.id,
        { name: entry.label, text: studioContentFingerprint([entry, ...exceptions]) },
      ] as const;
    }),
  ]);

/**
 * Lays an edit on what has been saved since it was begun, unless both have changed the same. `clashes`
 * says what that is called, with the values that were saved.
 */
export function withSaved(edit: StudioInstanceEdit, saved: StudioInstanceEdit) {
  if (edit.revision >= saved.revision) return { edit, clashes: [] };
  const merge = (winner: Winner) => mergePrograms(edit.draft, edit.base, saved.draft, winner);
  const [own, latest] = [merge('own'), merge('latest')];
  if (isSameContent(own, latest)) return { edit: { ...saved, draft: own }, clashes: [] };
  const [mine, theirs] = [partsOf(own), partsOf(latest)];
  const names = [...mine, ...theirs]
    .filter(([key]) => mine.get(key)?.text !== theirs.get(key)?.text)
    .map(([key, { name }]) => theirs.get(key)?.name ?? name);
  // Such as its name, or how often a block is repeated.
  return { edit, clashes: names.length > 0 ? [...new Set(names)] : [latest.source.name] };
}
