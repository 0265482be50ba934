/*
 * Tests the archive writer and the plugin layout by reading the archives back with an independent
 * ZIP reader. The unzip helper checks each entry's method and checksum on the way and returns the
 * texts by path, which the tests then compare or follow.
 */
import { buffer } from 'node:stream/consumers';
import { gzipSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { fromBufferPromise } from 'yauzl';
import { aiPackageFiles } from './package-files';
import { zipFiles } from './zip-files';

/** A gzip stream ends with the same checksum as a ZIP entry's, and then the length. */
const checksum = (data: Buffer) => gzipSync(data).subarray(-8).readUInt32LE();

async function unzip(archive: Buffer): Promise<Map<string, string>> {
  const zip = await fromBufferPromise(archive);
  const files = new Map<string, string>();
  for await (const entry of zip.eachEntry()) {
    const data = await buffer(await zip.openReadStreamPromise(entry));
    // Method 0 means stored without compression. The checksum is worked out from the data that was
    // read, not taken from the writer.
    expect([entry.compressionMethod, entry.crc32]).toEqual([0, checksum(data)]);
    files.set(entry.fileName, data.toString());
  }
  return files;
}

// Covers an archive without entries, names and content beyond ASCII, and an empty file.
it.each([
  [[]],
  [
    [
      ['Übung/größe.txt', 'ä'],
      ['empty', ''],
    ],
  ],
] as [[string, string][]][])(
  'writes an archive that a ZIP reader reads back: %j',
  async (files) => {
    const archive = zipFiles(new Map(files.map(([name, text]) => [name, Buffer.from(text)])));
    // Compared as lists, so the order of the entries counts, too.
    expect([...(await unzip(archive))]).toEqual(files);
  },
);

it('lays out a plugin whose marketplace and server list lead to its connector', async () => {
  const files = await unzip(
    zipFiles(
      aiPackageFiles({
        provider: 'chatgpt',
        name: 'tallowbrink-ai',
        displayName: 'Tallowbrink',
        publisher: 'Tallowbrink',
        executable: '/opt/node',
        connectionFile: '/home/a/connection.json',
        bridge: Buffer.from('connector'),
      }),
    ),
  );
  // A missing file gives an empty text, which JSON.parse rejects, so a wrong path fails the test.
  const read = (path: string) => JSON.parse(files.get(path) ?? '');
  // Cuts off the leading ./ because the archive's paths don't have it.
  const root = read('.agents/plugins/marketplace.json').plugins[0].source.path.slice(2);
  const { command, args, env } = read(`${root}/mcp.json`).mcpServers['tallowbrink-ai'];

  expect(files.size).toBe(7);
  expect(files.get(args[0].replace(/^\$\{PLUGIN_ROOT\}/, root))).toBe('connector');
  expect([command, env.QUORVANDEL_CONNECTION_FILE]).toEqual([
    '/opt/node',
    '/home/a/connection.json',
  ]);
  // Case matters here, so the environment variable in capitals doesn't count.
  expect([...files.values()].join()).not.toContain('Quorvandel');
});
