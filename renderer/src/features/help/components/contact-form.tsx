/*
 * Collects a topic, a subject and a message and turns them into a mailto address to open. One
 * state object holds all three, and field() wires each input to its property. The object last
 * handed over is remembered, so the unsent guard can tell a finished message from one edited
 * since.
 */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { SettingsGroup } from '@/components/settings-group';
import { Button, Input, Select, Textarea } from '@/components/ui';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { openExternal } from '@/lib/open-external';
import { trackUsage } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { CONTACT_TOPICS, type SupportMail, supportMailAddress } from '../lib/support-mail';

/** Prepares a message in the user's own mail program; the application sends nothing itself. */
export function ContactForm() {
  const { t } = useTranslation();
  const [mail, setMail] = useState<SupportMail>({
    topic: CONTACT_TOPICS[0],
    subject: '',
    message: '',
  });
  const [handedOver, setHandedOver] = useState<SupportMail>();
  const { subject, message } = mail;
  // mail is compared by reference. field() replaces the object on each change, so an edit after
  // sending counts as unsent again, even if the text ends up the same. A topic alone, with both
  // texts blank, doesn't count.
  useUnsentGuard({
    isUnsent: (subject + message).trim() !== '' && mail !== handedOver,
    isSending: false,
    text: `${subject}\n${message}`,
    // Marks the present text as handed over without clearing it, which is enough to make isUnsent
    // false.
    discard: () => setHandedOver(mail),
  });
  const field = (name: keyof SupportMail) => ({
    label: t(`help.contact.${name}`),
    value: mail[name],
    onChange: ({ target }: { target: { value: string } }) =>
      setMail({ ...mail, [name]: target.value }),
  });

  function handleSendEmail(event: FormEvent): void {
    // Without this the browser would submit the form itself and load a page in place of the
    // application.
    event.preventDefault();
    openExternal(supportMailAddress(mail, useAuthStore.getState().userId, t));
    setHandedOver(mail);
    trackUsage('support_mail_opened', {});
  }

  return (
    <SettingsGroup title={t('help.contact.title')}>
      <form onSubmit={handleSendEmail} className="grid gap-4">
        <p className="select-text text-foreground-muted">
          {t('help.contact.hint', { address: BRAND_CONFIG.supportEmail })}
        </p>
        <Select
          {...field('topic')}
          options={CONTACT_TOPICS.map((value) => ({
            value,
            label: t(`help.contact.topics.${value}`),
          }))}
        />
        <Input {...field('subject')} />
        <Textarea {...field('message')} rows={5} />
        <Button
          type="submit"
          variant="secondary"
          disabled={mail.message.trim() === ''}
          className="justify-self-end"
        >
          {t('help.contact.send')}
        </Button>
      </form>
    </SettingsGroup>
  );
}
