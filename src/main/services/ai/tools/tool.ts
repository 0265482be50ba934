/*
 * Builds the tools an AI client can call, in two kinds that differ in what happens around the
 * handler. Both publish a strict schema, parse the raw arguments first and pass typed values on. A
 * connection tool then hands over the service and the connection id as they came, while a context
 * tool opens the client context and gives its handler a `ContextCall`. That object carries the
 * read session and the policy version of one call, and its check runs once more when the handler's
 * data has arrived.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { AiDomain } from '@shared/ai/domain-sources';
import { type AiClientContext, uid } from '@shared/ai/records';
import type { UnknownRecord } from '@shared/core/guards';
import { z } from 'zod';
import type { AiAccess } from '../ai-access';
import { rowVersion } from '../digests';
import { parseInput } from '../parse-input';
import { page, type ReadArguments } from '../reads/paging';
import { AiReadSession, type AiRecord } from '../reads/read-session';
import { CATALOG_PREFIX } from '../references';
import { sanitizeAiData } from '../sanitize';

type Data = UnknownRecord | Promise<UnknownRecord>;

interface Description {
  readonly title: string;
  readonly description: string;
  /** Neither prepares nor applies anything. */
  readonly readOnly: boolean;
}

export interface Tool extends Description {
  readonly schema: z.ZodType;
  run(args: unknown, service: AiAccess, connectionId: string): Data;
}

export const pageArguments = {
  cursor: z.string().max(1000).optional().describe('next_cursor der vorigen Seite'),
  limit: z.int().min(1).max(200).optional(),
};

/** One tool call in a client context that has passed its checks. */
export class ContextCall {
  readonly reads: AiReadSession;
  /**
   * Taken once, when the call begins. `assertCurrent` compares the version valid by then with this
   * one, so it must not be renewed during the call.
   */
  readonly policyVersion: string;

  constructor(
    readonly service: AiAccess,
    readonly ctx: AiClientContext,
  ) {
    this.reads = new AiReadSession(service.deps, ctx);
    this.policyVersion = service.deps.policyVersion(ctx);
  }

  /** What was read under a grant or a consent that has changed since must not be handed out. */
  assertCurrent(): void {
    this.service.assertStillOpen(this.ctx);
    requireAi(
      this.service.deps.policyVersion(this.ctx) === this.policyVersion,
      'context_changed',
      'Die Gesundheitsdatenfreigabe wurde geändert.',
    );
  }

  /**
   * The version is computed from the raw row, before sanitizing. For a catalogue table only the
   * reference carries the prefix; `entity_type` stays the plain table name.
   */
  record(domain: AiDomain, { table, row }: AiRecord, { isCatalog = false } = {}) {
    const source = isCatalog ? CATALOG_PREFIX + table : table;
    const reference = this.service.refs.add(this.ctx.id, domain, source, row);
    return {
      record_ref: reference,
      entity_type: table,
      version: rowVersion(row),
      source_ref: reference,
      fields: sanitizeAiData(row),
    };
  }

  page<T>(list: readonly T[], args: ReadArguments, key: string, toItem?: (entry: T) => unknown) {
    return page(list, { args, ctx: this.ctx, key, cursorKey: this.service.cursorKey }, toItem);
  }
}

type Args<Shape extends z.ZodRawShape> = z.output<z.ZodObject<Shape, z.core.$strict>>;

export function connectionTool<Shape extends z.ZodRawShape>(
  description: Description,
  shape: Shape,
  run: (args: Args<Shape>, service: AiAccess, connectionId: string) => Data,
): Tool {
  const schema = z.strictObject(shape);
  return {
    ...description,
    schema,
    run: (args, service, connectionId) => run(parseInput(schema, args), service, connectionId),
  };
}

/** A tool that takes `context_id`. The context is checked before it runs and again afterwards. */
export function contextTool<Shape extends z.ZodRawShape>(
  description: Description,
  shape: Shape,
  run: (args: Args<Shape>, call: ContextCall) => Data,
): Tool {
  const own = z.strictObject(shape);
  return {
    ...description,
    schema: z.strictObject({ context_id: uid, ...shape }),
    async run(given, service, connectionId) {
      // Two passes keep `context_id` out of the handler's arguments: the loose one takes it out
      // and lets the rest through, the strict one then rejects unknown keys. Both precede
      // `service.context`, so malformed input fails before a context is opened.
      const { context_id, ...rest } = parseInput(z.looseObject({ context_id: uid }), given);
      const args = parseInput(own, rest);
      const call = new ContextCall(service, await service.context(connectionId, context_id));
      // Awaited before the check, or an asynchronous handler could still be reading when the
      // context is compared.
      const data = await run(args, call);
      call.assertCurrent();
      return data;
    },
  };
}
