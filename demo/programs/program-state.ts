import type { Documents } from '../company/documents';
import { Refusal } from '../http/refusal';
import type { Call } from '../http/routes';

/** One owner's records of one kind, in the order in which they were made. */
export class Shelf<Item extends { readonly id: string }> {
  constructor(
    private readonly documents: Documents,
    private readonly kind: string,
    private readonly owner: string,
  ) {}

  all(): Item[] {
    // Only `put` writes this document.
    return Object.values(this.documents.read(this.kind, this.owner)) as Item[];
  }

  get(id: string | undefined): Item | undefined {
    return this.all().find((item) => item.id === id);
  }

  put(item: Item): Item {
    this.documents.merge(this.kind, this.owner, { [item.id]: item });
    return item;
  }
}

/** Runs `work` once for an operation id; a repeat gets the first response. Refusals aren't kept. */
export function once(
  documents: Documents,
  { caller, request }: Call,
  operationId: string,
  work: () => unknown,
): unknown {
  const key = `${caller.userId}/${operationId}`;
  const content = `${request.path} ${request.body.toString('utf8')}`;
  const done = documents.read('program-operations', key);
  if (done.content === content) return done.response;
  if (done.content) throw new Refusal(409, 'operation_conflict', 'Operation content changed');
  return documents.replace('program-operations', key, { content, response: work() }).response;
}
