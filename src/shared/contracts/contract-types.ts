/** What travels to and from the server's contract routes. Fields that aren't named pass through. */
import { z } from 'zod';
import { countOrZero as count, orNull, serverList, textOrEmpty } from '../core/lenient';

/**
 * Any string passes; whether it is a civil date isn't checked here.
 */
const day = z.string();
const text = z.string().nullish();

/**
 * A goal can't be attached, or seeded by a new template, without these two strings, though they
 * may be empty. Templates that come back are read with more lenient ones.
 */
const goalSeed = z.looseObject({
  metric_key: z.string(),
  title: z.string(),
  target_value: z.number().nullish(),
});

/**
 * Shared by creating, updating and reading a template, so a field added here enters all three.
 * Updating makes it optional; reading replaces the name and the goal seeds with lenient versions.
 */
const templateFields = z.looseObject({
  name: z.string(),
  description: text,
  /** Without it the contract has no end. */
  duration_days: z.number().nullish(),
  goal_seeds: orNull(z.array(goalSeed).optional()),
  custom_field_seeds: orNull(
    z.array(z.looseObject({ field_definition_id: z.string(), value: z.unknown() })).optional(),
  ),
});

/**
 * Null and absent differ: a renewal may leave out start_date but not send null, whereas its
 * end_date may be either. A metric setting has to name focus_rank, even if only as null.
 */
export const contractRequests = {
  create: z.looseObject({
    client_id: z.string(),
    trainer_ids: z.array(z.string()).optional(),
    title: text,
    start_date: day.nullish(),
    end_date: day.nullish(),
    status: z.string().optional(),
  }),
  renew: z.looseObject({
    start_date: day.optional(),
    end_date: day.nullish(),
    auto_renew: z.boolean().optional(),
    copy_custom_fields: z.boolean().optional(),
  }),
  attachGoal: goalSeed,
  createTemplate: templateFields,
  updateTemplate: templateFields.partial(),
  applyTemplate: z.looseObject({ client_user_id: z.string(), start_date: day.optional() }),
  metricSetting: z.looseObject({ focus_rank: z.number().nullable() }),
};

/** Complete, with the oddest seed: a change of the template writes all of them back. */
const template = templateFields.extend({
  id: z.string(),
  name: textOrEmpty,
  goal_seeds: orNull(
    z.array(goalSeed.extend({ metric_key: textOrEmpty, title: textOrEmpty })).optional(),
  ),
});

/**
 * Titles, statuses, days and durations may each be null or missing, so whoever shows a chain has
 * to cope with an entry that has no dates.
 */
const chainEntry = z.looseObject({
  contract_id: z.string(),
  title: text,
  status: text,
  start_date: day.nullish(),
  /** Null while open-ended. */
  end_date: day.nullish(),
  duration_days: z.number().nullish(),
  /** The days without a contract since the previous one ended. */
  gap_days: z.number().nullish(),
  chain_index: count,
  goal_count: count,
  completed_goal_count: count,
});

/**
 * The value has no known type, so it has to be narrowed before use.
 */
const fieldMatch = z.looseObject({ client_id: z.string(), value: z.unknown() });

/**
 * Keyed by what comes back, not by route: creating and renewing both read `contract`. A
 * completion_rate may be null but not missing, while avg_renewal_gap_days may be either. An op
 * other than the two listed fails the parse.
 */
export const contractResponses = {
  contract: z.looseObject({ id: z.string(), title: text, renewed_from_id: text }),
  goal: z.looseObject({ id: z.string(), contract_id: text, start_value: z.unknown() }),
  goalCompletion: z.looseObject({
    total_goals: count,
    active_goals: count,
    completed_goals: count,
    /** 0 to 1; null without goals. */
    completion_rate: z.number().nullable(),
  }),
  renewals: z.looseObject({
    ended_count: count,
    renewed_count: count,
    /** 0 to 1. */
    renewal_rate: count,
    avg_renewal_gap_days: z.number().nullish(),
  }),
  template,
  templates: z.looseObject({ templates: serverList(template) }),
  appliedTemplate: z.looseObject({
    contract_id: z.string(),
    client_user_id: z.string(),
    goals_created: count,
    custom_fields_seeded: count,
  }),
  engagementChain: z.looseObject({ client_user_id: z.string(), chain: serverList(chainEntry) }),
  fieldMatches: z.looseObject({
    matches: serverList(fieldMatch),
    field_definition_id: z.string(),
    op: z.enum(['eq', 'contains']),
    value: z.string(),
  }),
  metricSetting: z.looseObject({
    id: z.string(),
    metric_id: text,
    focus_rank: z.number().nullish(),
  }),
};

/**
 * Hides the global fetch type of the same name within this module, as the next one does. A changed
 * schema changes the exported types with it.
 */
type Request<Name extends keyof typeof contractRequests> = z.infer<(typeof contractRequests)[Name]>;
/**
 * The type after parsing, with the lenient helpers applied, which may differ from what the server
 * sent.
 */
type Response<Name extends keyof typeof contractResponses> = z.infer<
  (typeof contractResponses)[Name]
>;

export type V2CreateContractRequest = Request<'create'>;
export type V2CreateContractResponse = Response<'contract'>;
export type V2RenewContractRequest = Request<'renew'>;
/**
 * Even after a renewal, renewed_from_id may be null or missing by this type.
 */
export type V2RenewContractResponse = Response<'contract'>;
export type V2AttachContractGoalRequest = Request<'attachGoal'>;
export type V2AttachContractGoalResponse = Response<'goal'>;
export type V2ContractGoalCompletion = Response<'goalCompletion'>;
export type V2ContractRenewalRollup = Response<'renewals'>;
export type V2ContractTemplate = Response<'template'>;
export type V2ContractTemplateList = Response<'templates'>;
export type V2CreateContractTemplateRequest = Request<'createTemplate'>;
/**
 * An empty object passes, but a field that is sent still has to fit its schema.
 */
export type V2UpdateContractTemplateRequest = Request<'updateTemplate'>;
export type V2ApplyContractTemplateRequest = Request<'applyTemplate'>;
export type V2ApplyContractTemplateResponse = Response<'appliedTemplate'>;
export type V2ContractEngagementChain = Response<'engagementChain'>;
/**
 * Inferred from the entry's own schema, which the responses hold only inside a list.
 */
export type V2ContractEngagementChainEntry = z.infer<typeof chainEntry>;
export type V2CustomFieldClientMatches = Response<'fieldMatches'>;
export type V2CustomFieldClientMatch = z.infer<typeof fieldMatch>;
/**
 * Unlike in the request, focus_rank may also be missing here.
 */
export type V2ClientMetricSetting = Response<'metricSetting'>;
