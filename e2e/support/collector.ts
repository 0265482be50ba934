/*
 * Receives the error envelopes an application posts and adds the parsed reports to `reports`,
 * which the caller can read while the server runs and must end with `close`.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import { text } from 'node:stream/consumers';
import { asRecord, parseJson, type UnknownRecord } from '@shared/core/guards';

/** A collector of error reports on loopback. */
export async function startCollector() {
  const reports: UnknownRecord[] = [];
  const server = createServer(async (request, response) => {
    // An envelope's header, its item's header, and the report.
    const [, , report] = (await text(request)).split('\n');
    if (report) reports.push(asRecord(parseJson(report)));
    response.writeHead(200, { 'Access-Control-Allow-Origin': '*' }).end('{}');
  });
  // Port 0 lets the system pick a free one, known only once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return {
    address: `http://key@127.0.0.1:${asRecord(server.address()).port}/1`,
    reports,
    close() {
      // Connections kept alive would otherwise hold up the closing.
      server.closeAllConnections();
      server.close();
    },
  };
}
