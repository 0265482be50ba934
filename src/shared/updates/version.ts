const releaseVersion = /^(\d+)\.(\d+)\.(\d+)$/;
const VERSION = /^(\d+)\.(\d+)\.(\d+)(-[\da-z.-]+)?(?:\+[\da-z.-]+)?$/i;

/** False when either can't be read. A pre-release is older than its release. */
export function versionIsOlder(current: string, minimum: string): boolean {
  const have = VERSION.exec(current);
  const want = releaseVersion.exec(minimum);
  if (!have || !want) return false;
  const differences = [1, 2, 3].map((part) => Number(have[part]) - Number(want[part]));
  const first = differences.find((difference) => difference !== 0);
  return first === undefined ? have[4] !== undefined : first < 0;
}

export const isReleaseVersion = (value: unknown): value is string =>
  typeof value === 'string' && releaseVersion.test(value);

/** Positive when `a` is newer. Lenient: labels are ignored, and what isn't a number counts as 0. */
export function compareVersions(a: string, b: string): number {
  const [left, right] = [numbersOf(a), numbersOf(b)];
  for (let part = 0; part < Math.max(left.length, right.length); part += 1) {
    const difference = (left[part] ?? 0) - (right[part] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}

const numbersOf = (version: string) =>
  version
    .replace(/-.*/s, '')
    .split('.')
    .map((part) => Number.parseInt(part, 10) || 0);
