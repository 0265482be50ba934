import { randomUUID } from 'node:crypto';
import { requireAi } from '@shared/ai/ai-error';
import type { AiDomain } from '@shared/ai/domain-sources';
import type { AiRecordReference } from '@shared/ai/records';
import type { UnknownRecord } from '@shared/core/guards';
import { key, rowVersion } from './digests';

const MAX_REFERENCES = 50_000;

/** Before the table of a row that belongs to the company's library and not to the client. */
export const CATALOG_PREFIX = 'catalog:';

const contentOf = ({ contextId, domain, table, rowId, version }: Omit<AiRecordReference, 'id'>) =>
  JSON.stringify([contextId, domain, table, rowId, version]);

/** Assistants name rows by these opaque ids, so they can only name what they were shown. */
export class AiReferences {
  readonly #byId: Map<string, AiRecordReference>;
  readonly #idByContent = new Map<string, string>();

  constructor(known: readonly AiRecordReference[] = []) {
    this.#byId = new Map(known.map((reference) => [reference.id, reference]));
  }

  add(contextId: string, domain: AiDomain, table: string, row: UnknownRecord): string {
    const reference = { contextId, domain, table, rowId: key(row), version: rowVersion(row) };
    const content = contentOf(reference);
    const known = this.#idByContent.get(content);
    if (known) return known;
    // Assistants seldom close a client, and nobody else can: the one that was read first makes room.
    const isFull = this.#byId.size >= MAX_REFERENCES;
    const other = isFull && [...this.#byId.values()].find((each) => each.contextId !== contextId);
    if (other) this.clear(other.contextId);
    requireAi(this.#byId.size < MAX_REFERENCES, 'busy', 'Schließe unbenutzte Kundenkontexte.');
    const id = randomUUID();
    this.#byId.set(id, { id, ...reference });
    this.#idByContent.set(content, id);
    return id;
  }

  get(id: string, contextId: string): AiRecordReference {
    const reference = this.#byId.get(id);
    requireAi(reference?.contextId === contextId, 'not_found', 'Referenz nicht verfügbar.');
    return reference;
  }

  clear(contextId?: string): void {
    for (const reference of this.#byId.values()) {
      if (contextId !== undefined && reference.contextId !== contextId) continue;
      this.#byId.delete(reference.id);
      this.#idByContent.delete(contentOf(reference));
    }
  }
}
