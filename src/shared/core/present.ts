/** The ids or texts that are there at all, in their order. */
export const present = (values: readonly (string | null | undefined)[]): string[] =>
  values.flatMap((value) => value || []);
