/** Counted from the program's first day, which may be any weekday. */
export const STUDIO_DAYS = ([0, 1, 2, 3, 4, 5, 6] as const).map(
  (day) => `programStudio.day${day}` as const,
);
