/*
 * Works out the starting values for adopting an intake submission, then turns the edited form into
 * the request. A submission with a match starts as 'existing' with that contract; one without
 * starts as 'new' with an invitation. Trainer ids can come with the submission itself or from the
 * list of links, and deriveAdoptDefaults takes them through its context.
 */
import type { IntakeAdoptInput, IntakeSubmission, SurveyPublicLink } from '@shared/surveys/intake';

export interface AdoptDefaults {
  readonly mode: IntakeAdoptInput['mode'];
  readonly client_contract_id?: string;
  readonly assign_trainer_ids: readonly string[];
  readonly contract_title: string;
  readonly send_invitation: boolean;
  readonly first_message: string;
  readonly copy_phone: boolean;
}

interface AdoptContext {
  readonly link?: Pick<SurveyPublicLink, 'assign_trainer_ids'> | undefined;
  readonly actorUserId?: string | undefined;
  readonly actorIsTrainer?: boolean;
  readonly firstMessage?: string;
}

export function deriveTrainerIds({
  link,
  actorUserId,
  actorIsTrainer,
}: AdoptContext): readonly string[] {
  // An empty list falls through to the next line: a link that assigns nobody leaves the acting
  // user as the default, if that user is a trainer.
  if (link?.assign_trainer_ids.length) return link.assign_trainer_ids;
  return actorIsTrainer && actorUserId ? [actorUserId] : [];
}

/**
 * An empty list is truthy, so a submission whose link assigns nobody needs no lookup.
 */
export const needsLinkLookup = (submission: IntakeSubmission): boolean =>
  !submission.link_assign_trainer_ids;

/** Null while unknown. An empty list is a result: the link assigns nobody. */
export const resolveLinkTrainerIds = (
  submission: IntakeSubmission,
  links: readonly SurveyPublicLink[] | undefined,
): readonly string[] | null =>
  submission.link_assign_trainer_ids ??
  links?.find(({ id }) => id === submission.link_id)?.assign_trainer_ids ??
  null;

export const deriveAdoptDefaults = (
  { match, phone }: IntakeSubmission,
  context: AdoptContext = {},
): AdoptDefaults => ({
  mode: match ? 'existing' : 'new',
  ...(match && { client_contract_id: match.contract_id }),
  assign_trainer_ids: deriveTrainerIds(context),
  contract_title: 'Coaching',
  send_invitation: !match,
  first_message: context.firstMessage ?? '',
  copy_phone: Boolean(phone),
});

export function toAdoptRequest(form: AdoptDefaults): IntakeAdoptInput {
  // The contract id may still be in the form after a switch from 'existing' to 'new', so it is
  // sent for 'existing' only.
  const { mode, assign_trainer_ids, send_invitation, copy_phone, client_contract_id } = form;
  // A title or message of mere spaces trims to '' and is left out of the request.
  const [contract_title, first_message] = [form.contract_title.trim(), form.first_message.trim()];
  return {
    mode,
    assign_trainer_ids,
    send_invitation,
    copy_phone,
    ...(mode === 'existing' && { client_contract_id }),
    ...(contract_title && { contract_title }),
    ...(first_message && { first_message }),
  };
}
