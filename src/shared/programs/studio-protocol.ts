/** What the studio's pages, the main process and the server exchange. */

import { z } from 'zod';
import { isDayKey } from '../days/civil-day';
import { studioSourceSchema as source } from './studio-source';

export type StudioScope = 'company' | 'personal';

const id = z.string();
const day = z.string().refine(isDayKey);
const revision = z.int().min(0);
const reference_values = z.record(z.string(), z.number());

export const studioTemplateSchema = z.object({
  id,
  revision,
  status: z.enum(['draft', 'published', 'archived']).catch('draft'),
  /** The revision that is assigned to clients; null until it was published. */
  published_revision: revision.nullable(),
  source,
  updated_at: z.string(),
});

/** A template assigned to a client, with its own copy of the source. */
export const studioInstanceSchema = z.object({
  id,
  template_id: id,
  client_contract_id: id.nullable(),
  revision,
  /** Only "published" is active. Any other state that the server may know is a draft here. */
  status: z.enum(['draft', 'published']).catch('draft'),
  /** The revision that the client trains by; null until it was published. */
  published_revision: revision.nullable(),
  start_date: day,
  source,
  reference_values,
  updated_at: z.string(),
});

/** What a trainer edits of an assigned program. */
export const studioContentSchema = studioInstanceSchema.pick({
  source: true,
  reference_values: true,
});

/** A rule's proposal to raise one reference. */
export const studioDecisionSchema = z.object({
  id,
  rule_id: id,
  reference_key: z.string(),
  from: z.number(),
  to: z.number(),
  status: z.enum(['open', 'accepted', 'dismissed']),
  created_at: z.string(),
});

/** How many of the client's workouts publishing would touch. */
export const studioChangePreviewSchema = z.object({
  added: z.int(),
  changed: z.int(),
  removed: z.int(),
  unchanged: z.int(),
});

/** The page chooses the id, once for each user action; sending it again repeats nothing. */
const command = z.strictObject({ operation_id: id });
/** The revision that the edit started from, 0 for a new template. A stale one is refused with 409. */
const revised = command.extend({ expected_revision: revision });

/** False once the user has undone every edit since the server's version. */
const is_unsaved = z.boolean().optional();

export const STUDIO_INPUTS = {
  save: revised.extend({ source }),
  templateAction: revised.extend({ template_id: id }),
  simulate: z.strictObject({
    source,
    start_date: day,
    reference_values: reference_values.optional(),
  }),
  assign: command.extend({ template_id: id, start_date: day, reference_values }),
  updateInstance: revised.extend({ instance_id: id, source, reference_values }),
  previewInstance: z.strictObject({ instance_id: id, source, reference_values }),
  publishInstance: revised.extend({ instance_id: id }),
  reviewDecision: command.extend({
    instance_id: id,
    decision_id: id,
    verdict: z.enum(['accepted', 'dismissed']),
  }),
  saveLocal: z.strictObject({
    source,
    revision,
    server_source: source.nullable().optional(),
    is_unsaved,
  }),
  saveLocalInstance: z.strictObject({
    instance_id: id,
    revision,
    draft: studioContentSchema,
    base: studioContentSchema,
    is_unsaved,
  }),
};

export type StudioInput<Name extends keyof typeof STUDIO_INPUTS> = z.infer<
  (typeof STUDIO_INPUTS)[Name]
>;
export type StudioTemplateRecord = z.infer<typeof studioTemplateSchema>;
export type StudioInstanceRecord = z.infer<typeof studioInstanceSchema>;
export type StudioDecision = z.infer<typeof studioDecisionSchema>;
export type StudioChangePreview = z.infer<typeof studioChangePreviewSchema>;

/** Whom an editor was opened for. Its draft is never stored for anybody else. */
export interface StudioLocalIdentity {
  readonly actorId: string;
  /** Null in the personal scope. */
  readonly companyId: string | null;
}

export interface StudioLocalDraft {
  readonly source: StudioTemplateRecord['source'];
  /** The server's version that the edit was begun on. A new program has revision 0. */
  readonly revision: number;
  readonly server_source: StudioTemplateRecord['source'] | null;
  /** As of the last save from this machine. */
  readonly server_record: StudioTemplateRecord | null;
  /** Whether it holds edits that the server doesn't have. */
  readonly is_unsaved: boolean;
  readonly updated_at: string;
}

export interface StudioInstanceEdit {
  readonly draft: z.infer<typeof studioContentSchema>;
  /** The server's version that the edit was begun on. */
  readonly base: z.infer<typeof studioContentSchema>;
  readonly revision: number;
}

export interface StudioLocalInstanceDraft extends StudioInstanceEdit {
  readonly contract_id: string | null;
  readonly is_unsaved: boolean;
  readonly updated_at: string;
}

/** A write that hasn't reached the server yet. */
export interface StudioCommand {
  /** Its `operation_id`. */
  readonly id: string;
  readonly owner_id: string;
  readonly company_id: string | null;
  readonly path: string;
  readonly method: 'POST' | 'PUT';
  readonly body: string;
  /** When it was queued. */
  readonly updated_at: string;
  readonly attempts: number;
  /** Epoch milliseconds; 0 for at once. */
  readonly next_attempt_at: number;
}
