/*
 * Builds the bridge bundle with Vite in memory and runs the resulting code in a bare `vm` context,
 * so the checks apply to the bundled script and not to its source modules. The build happens once.
 * Each test then evaluates the same text in a new context against its own shell, and reads from
 * that shell what the script published, requested or sent.
 */
import { createContext, runInContext } from 'node:vm';
import { build, type InlineConfig, type Plugin } from 'vite';
import { beforeAll, expect, it } from 'vitest';
import { bundles } from '../../scripts/bundles';
import type { createEntityApi } from './entity-api';
import { StandInShell } from './testing/stand-in-shell';

/** Puts the test's shell in place of the transport to the real desktop. */
const standInTransport: Plugin = {
  name: 'stand-in-transport',
  enforce: 'pre',
  // Matches the import exactly as written in the source, and returns null to leave other imports
  // to the normal resolvers. Without `enforce: 'pre'`, Vite's own resolver would find the real
  // file first.
  resolveId: (id) => (id === './transport' ? '\0transport' : null),
  load: (id) =>
    id === '\0transport' ? 'export const connectBridgeShell = () => globalThis.shell;' : null,
};

let script: string;

beforeAll(async () => {
  const config = bundles.bridge as InlineConfig;
  const built = await build({
    ...config,
    build: { ...config.build, write: false },
    plugins: [...(config.plugins ?? []), standInTransport],
  });
  // Only a list of outputs is unpacked, and only its first file is kept. The context offers no
  // module loading, so the bundle has to fit in that one chunk.
  const [output] = Array.isArray(built) ? built : [];
  const chunk = output?.output[0];
  script = chunk?.type === 'chunk' ? chunk.code : '';
});

/** Runs the script with what a sandboxed page offers: no modules, no process. */
function load(shell: StandInShell): void {
  const silent = { debug() {}, warn() {}, error() {} };
  // The replaced transport reads `shell` from this context's global object. Timers are accepted
  // but never fire, and a global that isn't listed, such as `process`, throws a ReferenceError
  // when the script touches it.
  runInContext(script, createContext({ shell, console: silent, performance, setTimeout() {} }));
}

it('publishes the three values and nothing else', () => {
  const shell = new StandInShell();
  load(shell);
  expect([...shell.published.keys()]).toEqual(['api', 'desktopApi', '__APP_PACKAGED__']);
  expect(Object.keys(shell.published.get('api') as object)).toEqual(['entity', 'on', 'once']);
  expect(shell.requests).toEqual([]);
});

it('knows the entities without carrying the catalogue of their tables or a library', async () => {
  const shell = new StandInShell();
  load(shell);
  const { entity } = shell.published.get('api') as ReturnType<typeof createEntityApi>;
  await entity('clientNotes').get?.('a');
  expect(shell.requests).toEqual([['clientNotes:get', 'a']]);
  for (const word of ['client_contract_id', '_zod'])
    expect(script.includes(word), word).toBe(false);
});

// The second row fixes the precedence: `=0` followed by `=1` reads as false, so a later argument
// can't override an earlier one.
it.each([
  [['--other', '--quorvandel-app-packaged=1'], true],
  [['--quorvandel-app-packaged=0', '--quorvandel-app-packaged=1'], false],
  [['--quorvandel-app-packaged=yes'], false],
  [['--quorvandel-app-packaged'], false],
])('reads %j as packaged: %s', (startArguments, packaged) => {
  const shell = Object.assign(new StandInShell(), { startArguments });
  load(shell);
  expect(shell.published.get('__APP_PACKAGED__')).toBe(packaged);
});

it('reports its own failures to the main process', () => {
  const shell = new StandInShell();
  load(shell);
  // This error comes from outside the context, so `instanceof Error` inside the script would be
  // false for it, yet its message still has to arrive.
  shell.fail(new Error('broken'), 'unhandledRejection');
  expect(shell.messages).toEqual([
    [
      'renderer:error',
      expect.objectContaining({ message: 'broken', handler: 'bridge:unhandledRejection' }),
    ],
  ]);
});
