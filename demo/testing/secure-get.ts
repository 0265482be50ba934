import { once } from 'node:events';
import type { IncomingMessage } from 'node:http';
import { get } from 'node:https';
import { text } from 'node:stream/consumers';
import type { SideHost } from '../http/side-host';

/** Reads an address of a host over TLS, trusting its certificate only; follows no redirect. */
export async function secureGet({ certificate }: SideHost, address: string) {
  const request = get(address, { ca: certificate, agent: false });
  const [response]: IncomingMessage[] = await once(request, 'response');
  if (!response) throw new Error(`No answer from ${address}`);
  const { statusCode: status, headers } = response;
  return { status, headers, text: await text(response) };
}
