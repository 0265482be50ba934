/** Joins what two people made of one row, by the rules that the catalogue gives for its columns. */
import type { UnknownRecord } from '../core/guards';
import { isSameDocument, mergeDocuments, mergeWhole, type Winner } from './merge-documents';
import {
  computedColumnsOf,
  datedBy,
  documentColumnsOf,
  isFigure,
  joinedColumnsOf,
  textColumnsOf,
} from './schema/tables';

type Versions = readonly [own: unknown, base: unknown, latest: unknown];

export const isDocument = (table: string, name: string): boolean =>
  documentColumnsOf(table).includes(name);

/** Joins one field that was edited here and elsewhere since `base`. */
export function mergeField(
  table: string,
  name: string,
  [own, base, latest]: Versions,
  winner: Winner,
): unknown {
  const merge = isDocument(table, name) ? mergeDocuments : mergeWhole;
  return merge(own, base, latest, winner);
}

/**
 * The columns that an edit takes from one version as a whole: where another has given the figures
 * among them another unit, or whatever else says what they mean. Otherwise each stands by itself.
 */
export function wholeColumns(
  table: string,
  own: UnknownRecord,
  latest: UnknownRecord,
): readonly string[] {
  const joined = joinedColumnsOf(table).filter((name) => Object.hasOwn(own, name));
  const areMeantAlike = joined.every(
    (name) =>
      isFigure(table, name) ||
      isDocument(table, name) ||
      isSameDocument(own[name] ?? null, latest[name] ?? null),
  );
  return areMeantAlike ? [] : joined;
}

/** An edited column in the versions that meet. */
interface MergedField {
  readonly name: string;
  readonly own: unknown;
  readonly latest: unknown;
  readonly merged: unknown;
  /** As it would be, had nothing given way. */
  readonly wanted: unknown;
}

/** When something was finished belongs to the statement that it is: a blocked task has no such moment. */
function withDates(table: string, fields: readonly MergedField[], base: UnknownRecord) {
  return fields.map((field) => {
    const dated = datedBy(table, field.name);
    if (!dated) return field;
    const state = fields.find(({ name }) => name === dated);
    if (!state || isSameDocument(state.own, base[state.name] ?? null)) return field;
    const beside = (value: unknown) =>
      isSameDocument(value, state.latest) ? field.latest : field.own;
    return { ...field, merged: beside(state.merged), wanted: beside(state.wanted) };
  });
}

/** Figures that follow from others in their row, such as a set's volume from its weight. */
export const followingColumns = (table: string): readonly string[] =>
  joinedColumnsOf(table).filter((name) => computedColumnsOf(table).includes(name));

/** They fit one version's figures. Of a mixture of two they are still to be taken. */
function withFigures(table: string, fields: readonly MergedField[]): readonly MergedField[] {
  const following = followingColumns(table);
  const entered = joinedColumnsOf(table).filter((name) => !following.includes(name));
  const [source, other] = (['own', 'latest'] as const).filter((version) =>
    fields.every((f) => !entered.includes(f.name) || isSameDocument(f.merged, f[version])),
  );
  if (other) return fields;
  return fields.map((field) => {
    if (!following.includes(field.name)) return field;
    const merged = source ? field[source] : null;
    return { ...field, merged, wanted: merged };
  });
}

export type Version = Exclude<keyof MergedField, 'name'>;

export const valuesOf = (fields: readonly MergedField[], version: Version): UnknownRecord =>
  Object.fromEntries(fields.map((field) => [field.name, field[version]]));

/**
 * The edited columns of `own` on top of `latest`. A colleague's words, items and figures stand, and what
 * was wanted instead is `lost`: the user chooses. Of any other column the later edit counts.
 */
export function mergeRows(
  table: string,
  own: UnknownRecord,
  base: UnknownRecord,
  latest: UnknownRecord,
  { isOlder = false } = {},
) {
  const joined = joinedColumnsOf(table).filter((name) => Object.hasOwn(own, name));
  const whole = wholeColumns(table, own, latest);
  const isChangedIn = (row: UnknownRecord) =>
    whole.some((name) => !isSameDocument(row[name] ?? null, base[name] ?? null));
  const [isEdited, isOvertaken] = [isChangedIn(own), isChangedIn(latest)];
  const mergeColumn = (name: string, versions: Versions, winner: Winner): unknown => {
    if (!whole.includes(name)) return mergeField(table, name, versions, winner);
    return isEdited && (winner === 'own' || !isOvertaken) ? versions[0] : versions[2];
  };
  const asking = [...documentColumnsOf(table), ...textColumnsOf(table), ...joined];
  const edited = Object.keys(own).map((name): MergedField => {
    const versions = [own[name] ?? null, base[name] ?? null, latest[name] ?? null] as const;
    const merged = mergeColumn(name, versions, isOlder || asking.includes(name) ? 'latest' : 'own');
    const isNobodys = computedColumnsOf(table).includes(name);
    const wanted = isNobodys ? merged : mergeColumn(name, versions, 'own');
    return { name, own: versions[0], latest: versions[2], merged, wanted };
  });
  const fields = withFigures(table, withDates(table, edited, base));
  const differing = (a: Version, b: Version) => {
    const names = fields.filter((f) => !isSameDocument(f[a], f[b])).map((f) => f.name);
    const isJoined = joined.some((name) => names.includes(name));
    return fields.filter(({ name }) => names.includes(name) || (isJoined && joined.includes(name)));
  };
  return { fields, left: differing('merged', 'latest'), lost: differing('merged', 'wanted') };
}
