/*
 * Keeps what the user types for a rule as plain text, checks it, and turns it into the rule that
 * the store accepts.
 */
import type { ActionType, NewRule, TriggerType } from './rules-store';

export const MAX_NAME_LENGTH = 100;
export const MAX_DESCRIPTION_LENGTH = 300;

export interface RuleDraft {
  readonly name: string;
  readonly description: string;
  readonly trigger: TriggerType;
  readonly action: ActionType;
  readonly title: string;
  readonly body: string;
}

export const EMPTY_DRAFT: RuleDraft = {
  name: '',
  description: '',
  trigger: 'survey_completed',
  action: 'notify',
  title: '',
  body: '',
};

export interface RuleErrors {
  name?: 'nameRequired' | 'nameTooLong';
  description?: 'descriptionTooLong';
}

/**
 * An empty result means that the draft has no errors. The name is measured without the spaces
 * around it, as it will be stored, so 100 letters between two spaces still pass.
 */
export function ruleErrors({ name, description }: RuleDraft): RuleErrors {
  const errors: RuleErrors = {};
  if (!name.trim()) errors.name = 'nameRequired';
  if (name.trim().length > MAX_NAME_LENGTH) errors.name = 'nameTooLong';
  if (description.length > MAX_DESCRIPTION_LENGTH) errors.description = 'descriptionTooLong';
  return errors;
}

/**
 * A description of nothing but spaces is left out of the rule, because spreading the empty text
 * adds no field. The title and body go along only with `notify`; other actions get empty params.
 */
export const ruleOf = ({
  name,
  description,
  trigger,
  action,
  title,
  body,
}: RuleDraft): NewRule => ({
  name: name.trim(),
  ...(description.trim() && { description: description.trim() }),
  enabled: true,
  trigger: { type: trigger, params: {} },
  action: {
    type: action,
    params: action === 'notify' ? { title: title.trim(), body: body.trim() } : {},
  },
});
