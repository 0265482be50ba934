/*
 * Warns in the builder about conditions that can't work, by joining the names of their owners into
 * one line. The paragraph is rendered even without names and hides itself while empty.
 */
import type { FormSchema } from '@shared/surveys/form-schema';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { ownersOfBrokenConditions } from '../../lib/broken-conditions';

/** Names what depends on an answer that can't be given, on whichever page it is. */
export function BrokenConditions({ schema }: { schema: FormSchema }) {
  const { t } = useTranslation();
  // An owner with elements is named as a page: without a title, the one at index 1 becomes "Page
  // 2".
  const names = ownersOfBrokenConditions(schema).map((owner) =>
    'elements' in owner
      ? owner.title || t('surveys.form.pageN', { number: schema.pages.indexOf(owner) + 1 })
      : owner.title || owner.name,
  );
  return (
    <p role="status" className="flex items-start gap-2 text-warning-ink empty:hidden">
      {names.length > 0 && (
        <>
          <UIcon name="triangle-warning" size={14} className="mt-0.5 shrink-0" />
          {t('surveys.builder.brokenConditions', { names: names.join(', ') })}
        </>
      )}
    </p>
  );
}
