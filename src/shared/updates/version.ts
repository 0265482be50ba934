const RELEASE = /^(\d+)\.(\d+)\.(\d+)$/;
const VERSION = /^(\d+)\.(\d+)\.(\d+)(-[\da-z.-]+)?(?:\+[\da-z.-]+)?$/i;

/** False when either can't be read. A pre-release is older than its release. */
export function versionIsOlder(current: string, minimum: string): boolean {
  const have = VERSION.exec(current);
  const want = RELEASE.exec(minimum);
  if (!have || !want) return false;
  const differences = [1, 2, 3].map((part) => Number(have[part]) - Number(want[part]));
  const first = differences.find((difference) => difference !== 0);
  return first === undefined ? have[4] !== undefined : first < 0;
}
