/** Exercises of the shared catalogue that the templates use. Their ids are the same on every server. */
export const PROGRAM_EXERCISE_IDS = {
  squat: '7c1e0a52-3b6d-4e01-9a10-5d2f8c4b6e01',
  bench: '7c1e0a52-3b6d-4e01-9a10-5d2f8c4b6e02',
  deadlift: '7c1e0a52-3b6d-4e01-9a10-5d2f8c4b6e03',
  press: '7c1e0a52-3b6d-4e01-9a10-5d2f8c4b6e04',
  row: '7c1e0a52-3b6d-4e01-9a10-5d2f8c4b6e05',
  pullup: '7c1e0a52-3b6d-4e01-9a10-5d2f8c4b6e06',
  lunge: '7c1e0a52-3b6d-4e01-9a10-5d2f8c4b6e07',
} as const;
