/*
 * Offers ways to answer the person behind a submission. The addresses are built first as a list,
 * then each usable one becomes a button that hands it to openExternal. A last button copies name,
 * email and phone, one per line, and skips the empty ones.
 */
import type { IntakeSubmission } from '@shared/surveys/intake';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { copyText } from '@/lib/copy-text';
import { openExternal } from '@/lib/open-external';
import { displayNameOf, mailtoHref, telHref, whatsAppNumber } from '../../lib/intake-inbox-model';

export function ContactRow({
  submission,
  companyName,
}: {
  submission: IntakeSubmission;
  companyName: string;
}) {
  const { t } = useTranslation();
  const { email, phone, lang } = submission;
  const international = whatsAppNumber(phone);
  // The icon is also the React key and the end of the label's translation key, so a new entry
  // needs its text under surveys.intake.contact. An entry with a falsy address gets no button.
  const ways = [
    {
      icon: 'mail',
      address: mailtoHref(
        email,
        t('surveys.intake.contact.subject', { company: companyName, lng: lang }),
      ),
    },
    { icon: 'phone', address: telHref(phone) },
    { icon: 'chat', address: international && `https://wa.me/${international}` },
  ] as const;
  return (
    <div className="flex flex-wrap gap-2">
      {ways.map(
        ({ icon, address }) =>
          address && (
            <Button key={icon} variant="secondary" size="sm" onClick={() => openExternal(address)}>
              <UIcon name={icon} size={14} />
              {t(`surveys.intake.contact.${icon}`)}
            </Button>
          ),
      )}
      <Button
        variant="ghost"
        size="sm"
        onClick={() =>
          copyText([displayNameOf(submission), email, phone].filter(Boolean).join('\n'))
        }
      >
        <UIcon name="copy" size={14} />
        {t('surveys.intake.contact.copy')}
      </Button>
    </div>
  );
}
