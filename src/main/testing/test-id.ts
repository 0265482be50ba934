/** Valid ids that a test can tell apart. */
export const testId = (n: number): string =>
  `00000000-0000-4000-8000-${String(n).padStart(12, '0')}`;
