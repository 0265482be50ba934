/*
 * Tells the reader in a heading and a short text that AI is disabled; the heading's wording also
 * names the section for assistive technology.
 */
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui/uicon';

export function AiDisabled() {
  const { t } = useTranslation();
  return (
    <section aria-label={t('ai.disabledTitle')} className="space-y-1 py-4">
      <h2 className="flex items-center gap-2 font-semibold">
        <UIcon name="link" className="shrink-0" />
        {t('ai.disabledTitle')}
      </h2>
      <p className="text-foreground-muted">{t('ai.disabledDescription')}</p>
    </section>
  );
}
