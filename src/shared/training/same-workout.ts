/** In milliseconds. */
interface Span {
  readonly start: number;
  readonly end: number;
}

/** Two that only touch, such as a run and the stretching after it, are two workouts. */
const isSameWorkout = (a: Span, b: Span): boolean =>
  Math.min(a.end, b.end) - Math.max(a.start, b.start) >=
  Math.min(a.end - a.start, b.end - b.start) / 2;

/** One client's recordings by workout: a run with watch and phone is recorded by both. */
export function recordingsByWorkout<Recording>(
  recordings: readonly Recording[],
  spanOf: (recording: Recording) => Span,
): Recording[][] {
  const workouts: { span: Span; readonly recordings: Recording[] }[] = [];
  const inOrder = recordings
    .map((recording) => ({ recording, span: spanOf(recording) }))
    .sort((a, b) => a.span.start - b.span.start);
  for (const { recording, span } of inOrder) {
    const last = workouts.at(-1);
    if (last && isSameWorkout(last.span, span)) {
      last.recordings.push(recording);
      last.span = { start: last.span.start, end: Math.max(last.span.end, span.end) };
    } else {
      workouts.push({ span, recordings: [recording] });
    }
  }
  return workouts.map(({ recordings }) => recordings);
}
