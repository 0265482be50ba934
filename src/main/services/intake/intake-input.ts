/*
 * Checks what pages send about intake links, adoptions, settings, lists and QR images. Labels,
 * messages and switches that are unusable are dropped or replaced, while a bad id, trainer list or
 * link protection refuses the whole request. The two patch schemas check last that something is
 * left to change.
 */
import { asRecord } from '@shared/core/guards';
import { ifValid } from '@shared/core/lenient';
import { clamp } from '@shared/core/numbers';
import { INTAKE_LIMITS, INTAKE_STATUSES } from '@shared/surveys/intake';
import { z } from 'zod';

const MAX_CURSOR_LENGTH = 1024;
const QR_SIZE = { min: 128, fallback: 512, max: 2048 };

/**
 * Sees the parsed patch, so a dropped field does not count, but null does: { expires_at: null }
 * passes, while { daily_cap: null } has become undefined and is refused.
 */
const hasAField = (patch: object) => Object.values(patch).some((value) => value !== undefined);

const label = z.string().max(INTAKE_LIMITS.label);
const message = z.string().max(INTAKE_LIMITS.message);
const address = z.string().max(INTAKE_LIMITS.address);
const count = z.int().min(1);
const trainerIds = z.array(z.guid()).max(INTAKE_LIMITS.trainers).optional();

/** These are refused when unusable: dropping one would publish the link without its protection. */
const protection = {
  access_code: z
    .string()
    .max(INTAKE_LIMITS.accessCode)
    .nullish()
    .transform((code) => code ?? undefined),
  expires_at: z.iso.datetime({ offset: true }).nullish(),
  max_submissions: count.nullish(),
};

export const createLinkInput = z.object({
  survey_id: z.guid(),
  label: label.catch(''),
  assign_trainer_ids: trainerIds,
  ...protection,
});

export const updateLinkInput = z
  .object({
    label: ifValid(label),
    is_active: ifValid(z.boolean()),
    assign_trainer_ids: trainerIds,
    ...protection,
    daily_cap: count.nullish().transform((cap) => cap ?? undefined),
  })
  .refine(hasAField);

/**
 * In the mode 'new' a contract id is blanked, but only after parsing, so a malformed one still
 * refuses the request.
 */
export const adoptInput = z
  .object({
    mode: z.enum(['new', 'existing']),
    send_invitation: z.boolean().catch(false),
    copy_phone: z.boolean().catch(false),
    assign_trainer_ids: trainerIds,
    client_contract_id: z.guid().optional(),
    contract_title: ifValid(label),
    first_message: ifValid(message),
    invitation_message: ifValid(message),
  })
  .transform((input) =>
    input.mode === 'new' ? { ...input, client_contract_id: undefined } : input,
  );

/** An empty text clears a setting. */
export const settingsPatch = z
  .object({
    privacy_url: ifValid(address),
    imprint_url: ifValid(address),
    reply_note: ifValid(message),
    default_country: ifValid(z.string().max(2)),
  })
  .refine(hasAField);

/** Never refused. */
export const listQuery = z.preprocess(
  asRecord,
  z.object({
    status: ifValid(z.enum(INTAKE_STATUSES)),
    cursor: ifValid(z.string().min(1).max(MAX_CURSOR_LENGTH)),
    limit: ifValid(z.number().transform((size) => clamp(Math.round(size), 1, INTAKE_LIMITS.page))),
  }),
);

export const qrName = label;

/**
 * A size of 50 becomes 128 and one of 5000 becomes 2048. Something that is not a number gives 512,
 * while a missing size stays undefined and leaves the choice to the default of the function that
 * is called.
 */
export const qrSize = z
  .number()
  .transform((size) => clamp(Math.round(size), QR_SIZE.min, QR_SIZE.max))
  .optional()
  .catch(QR_SIZE.fallback);
