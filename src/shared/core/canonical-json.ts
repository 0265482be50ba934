import { isRecord } from './guards';

/** JSON with sorted keys: equal for equal content, since writers and servers order members freely. */
export const canonicalJson = (value: unknown): string | undefined =>
  JSON.stringify(value, (_key, member: unknown) =>
    isRecord(member)
      ? Object.fromEntries(Object.entries(member).sort(([a], [b]) => (a < b ? -1 : 1)))
      : member,
  );

/** Equal content, in whichever order the members stand. */
export const isSameJson = (a: unknown, b: unknown): boolean =>
  a === b || canonicalJson(a) === canonicalJson(b);
