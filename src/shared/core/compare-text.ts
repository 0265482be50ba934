/** By code unit, not by locale; a missing text comes first. */
export function compareText(a: string | null | undefined, b: string | null | undefined): number {
  const [left, right] = [a ?? '', b ?? ''];
  return Number(left > right) - Number(left < right);
}
