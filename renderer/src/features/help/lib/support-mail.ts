/*
 * Builds the mailto address for the contact form. Subject and body are put together as plain text
 * and encoded only at the end, so that an ampersand or a line break in them can't cut a parameter
 * short.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { TFunction } from 'i18next';

export const CONTACT_TOPICS = ['bug', 'feature', 'billing', 'data', 'other'] as const;

export interface SupportMail {
  readonly topic: string;
  readonly subject: string;
  readonly message: string;
}

export function supportMailAddress(
  mail: SupportMail,
  userId: string | undefined,
  t: TFunction,
): string {
  // A topic without a translation appears as its raw value.
  const topic = t(`help.contact.topics.${mail.topic}`, { defaultValue: mail.topic });
  const subject = mail.subject.trim() || t('help.contact.defaultSubject', { topic });
  const body = [
    mail.message.trim(),
    '',
    '---',
    t('help.contact.body.userId', { id: userId ?? t('common.unknown') }),
    t('help.contact.body.topic', { topic }),
    t('help.contact.body.sentFrom', { app: BRAND_CONFIG.appName }),
  ].join('\n');
  return `mailto:${BRAND_CONFIG.supportEmail}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
