export type AdminStatusTone = 'neutral' | 'positive' | 'attention' | 'critical' | 'info';

/** One word has one colour, whether it is said of a contract, an invitation or a payment. */
const WORDS_BY_TONE: readonly (readonly [AdminStatusTone, string])[] = [
  ['positive', 'active accepted paid published succeeded'],
  ['attention', 'pending paused'],
  ['critical', 'expired cancelled canceled terminated revoked past_due failed'],
  ['info', 'sent'],
  ['neutral', 'completed archived draft refunded unknown'],
];

export const STATUS_TONES: ReadonlyMap<string, AdminStatusTone> = new Map(
  WORDS_BY_TONE.flatMap(([tone, words]) => words.split(' ').map((word) => [word, tone] as const)),
);

export const statusTone = (status: string | null | undefined): AdminStatusTone =>
  STATUS_TONES.get(status?.toLowerCase() ?? '') ?? 'neutral';
