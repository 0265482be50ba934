/** Seconds for each phase of a repetition. */
export interface TempoParts {
  readonly tempoDown: number | null;
  readonly pauseBottom: number | null;
  readonly tempoUp: number | null;
  readonly pauseTop: number | null;
}

const MAX_PHASE_SECONDS = 30;

/** "3110", or "30X0" with an explosive phase, which has no duration. */
const COMPACT_NOTATION = /^[\dx]{4}$/i;

function parsePhase(piece = ''): number | null {
  const seconds = Number(/^\d+/.exec(piece)?.[0]);
  return seconds <= MAX_PHASE_SECONDS ? seconds : null;
}

function piecesOf(text: string): readonly string[] {
  const pieces = text.split(/[-–—/.,:\s]+/).filter(Boolean);
  const [first = ''] = pieces;
  return pieces.length === 1 && COMPACT_NOTATION.test(first) ? [...first] : pieces;
}

/** Missing phases are null, since the trainer may still be typing. */
export function parseTempo(text: string): TempoParts {
  const phases = piecesOf(text);
  return {
    tempoDown: parsePhase(phases[0]),
    pauseBottom: parsePhase(phases[1]),
    tempoUp: parsePhase(phases[2]),
    pauseTop: parsePhase(phases[3]),
  };
}

const phasesOf = (parts: Partial<TempoParts>) => [
  parts.tempoDown,
  parts.pauseBottom,
  parts.tempoUp,
  parts.pauseTop,
];

export const hasTempo = (parts: Partial<TempoParts>): boolean =>
  phasesOf(parts).some((phase) => typeof phase === 'number');

/** "2.5-0-1" has a fraction, which no phase can hold. */
const FRACTION = /[.,].*[-–—/:]|[-–—/:].*[.,]/;

/** What is typed into a field: null where a part of it would be lost, as of "3o-1-1-0". Blank clears. */
export function readTempo(text: string): TempoParts | null {
  const phases = parseTempo(text);
  const pieces = piecesOf(text);
  const isWhole =
    pieces.length <= 4 &&
    !FRACTION.test(text) &&
    pieces.every((piece) => /^x$/i.test(piece) || Number(piece) === parsePhase(piece));
  return !text.trim() || (isWhole && hasTempo(phases)) ? phases : null;
}

export function formatTempo(parts: Partial<TempoParts>): string {
  if (!hasTempo(parts)) return '';
  return phasesOf(parts)
    .map((phase) => phase ?? 0)
    .join('-');
}
