/*
 * Checks that the demo server has a route for the API calls that the application names. The calls
 * come from the table of endpoints, from the catalogue of table mutations and from the text of the
 * sources under src/main, which is read while this module loads. No request is sent: each call is
 * compared with the server's list of routes, and a failure prints the calls that found none.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { TABLE_MUTATIONS, TABLE_NAMESPACES } from '@shared/sdk/schema/tables';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { isRequestOf } from './http/routes';
import { type DemoServer, startDemoServer } from './server';

const MAIN = join(import.meta.dirname, '../src/main');
const METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'];
const WRITE_METHODS: Readonly<Record<string, string>> = {
  create: 'POST',
  update: 'PUT',
  delete: 'DELETE',
};

interface Call {
  /** Absent where the source names it apart from the path; then any method will do. */
  readonly method?: string | undefined;
  readonly path: string;
}

/**
 * The routes that a source file spells out, also by way of a constant or of `chatPath`. The sync
 * protocol and the program studio compute their paths; their own tests run against this server.
 */
function callsIn(source: string): Call[] {
  // Comments go first, so that a path mentioned there does not count as a call. Then
  // chatPath`/messages` becomes `/api/v2/chat/messages`, an ordinary literal for the search below.
  let text = source.replace(/\/\*[\s\S]*?\*\//g, '').replaceAll('chatPath`', '`/api/v2/chat');
  for (const [declaration, name, path] of text.matchAll(/const (\w+) = '(\/api\/[^']+)';/g)) {
    const inserted = `\${${name}}`;
    // A constant that templates insert is a prefix, so its declaration must not count as a call of
    // its own. One that is not inserted stays and counts. The loop runs over the text as it was at
    // the start, whatever is assigned here.
    if (text.includes(inserted))
      text = text.replace(declaration, '').replaceAll(inserted, `${path}`);
  }
  // `${host}/api/v1/items/${id}` is read as /api/v1/items/:value. A method counts if it opens the
  // same literal or is the quoted argument just before; the path ends at a question mark or the
  // closing quote.
  const spelt = text
    .replace(/\$\{\w+\}(?=\/api\/)/g, '')
    .replace(/(?<=\/)\$\{\w+\}/g, ':value')
    .matchAll(/(?:['`]([A-Z]+)(?: |', ['`])|['`])(\/api\/v\d\/[\w/:.-]*\w)[?'`]/g);
  return [...spelt].map(([, method, path = '']) => ({ method, path }));
}

const inSources = readdirSync(MAIN, { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.ts') && !/\.test\.|\btesting\b/.test(file))
  .flatMap((file) => callsIn(readFileSync(join(MAIN, file), 'utf8')));

/**
 * One call for each namespace of a table; a table without namespaces adds none.
 */
const tableWrites = Object.entries(TABLE_MUTATIONS).flatMap(([table, writes = {}]) =>
  Object.entries(writes).flatMap(([write, path]) =>
    (TABLE_NAMESPACES[table] ?? []).map((silo) => ({
      method: WRITE_METHODS[write],
      path: path.replace(':ns', silo),
    })),
  ),
);

let server: DemoServer;
beforeAll(async () => {
  server = await startDemoServer();
});
afterAll(() => server.close());

const isServed = ({ method, path }: Call) =>
  server.routes.some((route) =>
    (method ? [method] : METHODS).some((each) =>
      isRequestOf(route, each, path.replace(':ns', 'staff')),
    ),
  );

test.each<[string, readonly Call[]]>([
  ['in the table of endpoints', Object.values(ApiEndpoints)],
  ['in the catalogue of tables', tableWrites],
  ['where it is called', inSources],
])('serves every route that the application names %s', (_where, calls) => {
  // An empty list would pass the next check without testing anything.
  expect(calls).not.toEqual([]);
  expect(calls.filter((call) => !isServed(call))).toEqual([]);
});
