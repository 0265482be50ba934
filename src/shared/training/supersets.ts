/** Entries of one workout that carry the same marker form a superset. */
export const SUPERSET_IDS = [
  'superset-A',
  'superset-B',
  'superset-C',
  'superset-D',
  'superset-E',
] as const;

export type SupersetId = (typeof SUPERSET_IDS)[number];

/** Other apps may store other markers, which have no label. */
export const SUPERSET_LABELS: Readonly<Record<string, string>> = Object.fromEntries(
  SUPERSET_IDS.map((id) => [id, id.slice(-1)]),
);

/** None, A to E, and none again. */
export function cycleSupersetId(current: string | null | undefined): SupersetId | undefined {
  if (!current) return SUPERSET_IDS[0];
  const index = (SUPERSET_IDS as readonly string[]).indexOf(current);
  return index < 0 ? undefined : SUPERSET_IDS[index + 1];
}
