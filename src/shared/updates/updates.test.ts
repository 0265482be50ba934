/*
 * Covers the lenient comparison of versions and the reading of a release manifest.
 */
import { expect, it } from 'vitest';
import { parseLatestManifest } from './manifest';
import { compareVersions } from './version';

it.each([
  ['1.10.0', '1.9.9', 1],
  ['1.4.0-beta.2', '1.4.0', 0],
  ['1.4', '1.4.1', -1],
  ['1.x.0', '1.0.0', 0],
])('compares %s with %s as %i', (a, b, sign) =>
  expect(Math.sign(compareVersions(a, b))).toBe(sign),
);

it("reads a manifest's first top-level lines, without their quotes", () => {
  // Mixes both kinds of line ends, and repeats `version` so that 3.0.0 has to lose.
  const text = `files:\r\n  path: nested.zip\r\nversion: '2.0.0' \r\npath: "a b.zip"\nversion: 3.0.0`;
  expect(parseLatestManifest(text)).toMatchObject({ version: '2.0.0', path: 'a b.zip' });
});
