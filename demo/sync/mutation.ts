import { isRecord, isUuid, type UnknownRecord } from '@shared/core/guards';
import { badRequest, Refusal } from '../http/refusal';

/** One change of a push, as the client sent it. */
export interface Mutation {
  readonly id: string;
  readonly table: string;
  readonly operation: string;
  readonly payload: UnknownRecord;
}

const MOST_MUTATIONS = 200;

/** Reads the batch; a malformed one is refused as a whole. */
export function readMutations(body: UnknownRecord): readonly Mutation[] {
  const { mutations } = body;
  if (!Array.isArray(mutations)) throw badRequest('"mutations" must be a list');
  if (mutations.length > MOST_MUTATIONS) {
    throw new Refusal(413, 'BATCH_TOO_LARGE', `At most ${MOST_MUTATIONS} mutations a request`);
  }
  return mutations.map(readMutation);
}

function readMutation(value: unknown): Mutation {
  if (!isRecord(value)) throw badRequest('A mutation must be an object');
  const { id, table, operation, payload } = value;
  const named = isUuid(id) && typeof table === 'string' && typeof operation === 'string';
  if (!named || !isRecord(payload)) {
    throw badRequest('A mutation needs a UUID as id, a table, an operation and a payload');
  }
  return { id, table, operation, payload };
}

export interface MutationError {
  readonly code: string;
  readonly message: string;
  readonly permission_reason?: string;
  /** A lost comparison carries both stamps. */
  readonly client_updated_at?: string;
  readonly server_updated_at?: string;
  /** Key and stamps of the stored row, never its content. */
  readonly server_row?: UnknownRecord;
}

/** One mutation that is rejected while the rest of its batch goes on. */
export class MutationRefusal extends Refusal {
  readonly error: MutationError;

  constructor(
    code: string,
    message: string,
    details: Omit<MutationError, 'code' | 'message'> = {},
  ) {
    super(422, code, message, { ...details });
    this.error = { code, message, ...details };
  }
}
