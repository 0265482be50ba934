/*
 * Turns server errors from saving a link or adopting a submission into translation keys. A reason
 * is used only if the error code fits and the reason is listed here; anything else becomes the
 * generic message.
 */
import { asRecord, isOneOf } from '@shared/core/guards';

/**
 * These concern the company's own data, so the link error also points to the company settings.
 */
const COMPANY_REASONS = [
  'privacy_url_missing',
  'privacy_url_invalid',
  'imprint_url_invalid',
] as const;
const LINK_REASONS = [
  ...COMPANY_REASONS,
  'survey_not_template',
  'survey_not_published',
  'survey_has_file_question',
  'link_quota',
  'access_code_length',
  'daily_cap_range',
  'max_submissions_range',
] as const;
const ADOPT_REASONS = [
  'already_adopted',
  'rejected',
  'email_is_staff',
  'client_other_company',
  'contract_not_active',
] as const;

export function describeLinkError(error: unknown) {
  const { code, details } = asRecord(error);
  const { reason: given, question_name } = asRecord(details);
  // The code is compared too, so that a like-named reason of another error isn't taken for this
  // one.
  const reason = code === 'INTAKE_LINK_INVALID' && isOneOf(LINK_REASONS, given) ? given : null;
  return {
    reason,
    messageKey: `surveys.intake.errors.link.${reason ?? 'generic'}`,
    params: reason === 'survey_has_file_question' ? { question: String(question_name ?? '') } : {},
    action: isOneOf(COMPANY_REASONS, reason) ? 'companySettings' : 'none',
  } as const;
}

export function describeAdoptError(error: unknown) {
  const { code, status, details } = asRecord(error);
  const { reason } = asRecord(details);
  // A known conflict goes before the status: the 404 text is used only without one.
  const conflict =
    code === 'INTAKE_ADOPT_CONFLICT' && isOneOf(ADOPT_REASONS, reason) ? reason : null;
  // Another company's submission is a 404 too, so that text says nothing about rights.
  return {
    messageKey: `surveys.intake.errors.adopt.${conflict ?? (status === 404 ? 'notFound' : 'generic')}`,
  } as const;
}
