/*
 * Exchanges programs with the server and believes no answer unchecked. Sending posts the stored
 * request and compares the returned program with the local one; listing walks the pages by cursor
 * and hands out only those whose rows all fit the scope. The contract id decides between the staff
 * and the personal route for both.
 */
import { isDeepStrictEqual } from 'node:util';
import { asRecord, textOrNull } from '@shared/core/guards';
import type { ProgramAdoptionRecord } from '@shared/programs/program-adoption';
import { isProgramInstance, type ProgramInstance } from '@shared/programs/program-snapshot';
import type { ApiEndpoint } from '@shared/sdk/schema/endpoints';
import { callEndpoint, type EndpointCall } from '../../sdk/call-endpoint';
import { type AdoptionScope, isInScope } from './adoption-scope';

function callPrograms(
  method: ApiEndpoint['method'],
  contractId: string | null,
  call: EndpointCall,
) {
  const path = contractId
    ? '/api/v2/staff/clients/:contractId/programs'
    : '/api/v2/personal/programs';
  return callEndpoint({ method, path }, { ...call, params: { contractId: contractId ?? '' } });
}

/** Returns the server's program, provided that it is the one whose rows the trainer already has. */
export async function sendAdoption({
  program: local,
  request,
}: ProgramAdoptionRecord): Promise<ProgramInstance> {
  const { program } = asRecord(
    await callPrograms('POST', local.client_contract_id, { body: request }),
  );
  // The creation time is left out, because the server sets its own and the acknowledgement takes
  // that over.
  const compared = [
    'id',
    'user_id',
    'company_id',
    'client_contract_id',
    'created_by',
    'snapshot',
  ] as const;
  const isSame =
    isProgramInstance(program) &&
    compared.every((field) => isDeepStrictEqual(program[field], local[field]));
  // This error carries no status, so it doesn't count as a final refusal and the adoption stays
  // pending.
  if (!isSame) throw new Error('Ungültige Serverbestätigung.');
  return program;
}

/** `assertCurrent` runs after every page, before its programs are handed out. */
export async function* serverPrograms(
  scope: AdoptionScope,
  assertCurrent: () => void,
): AsyncGenerator<readonly ProgramInstance[]> {
  const seen = new Set<string>();
  let cursor: string | null = null;
  do {
    const query: Record<string, string> = cursor ? { cursor } : {};
    const page = await callPrograms('GET', scope.contractId, { query });
    assertCurrent();
    const { rows, next_cursor } = asRecord(page);
    // A single row out of scope rejects its whole page, but earlier pages have already been handed
    // out.
    const isOurs = (row: unknown) => isProgramInstance(row) && isInScope(row, scope);
    if (!Array.isArray(rows) || !rows.every(isOurs))
      throw new Error('Ungültige Programmzuordnung.');
    yield rows;
    cursor = textOrNull(next_cursor);
    // A cursor that comes back a second time would make the loop endless.
    if (cursor && seen.has(cursor)) throw new Error('Ungültige Programm-Paginierung.');
    if (cursor) seen.add(cursor);
  } while (cursor);
}
