/*
 * Offers the company's epics in a searchable list, with an empty choice first and an extra entry
 * for a chosen epic that has been deleted.
 */
import { useTranslation } from 'react-i18next';
import { SearchableSelect, type SearchableSelectProps } from '@/components/ui/searchable-select';
import { useCompanyRows } from '../hooks/use-company-rows';
import { useIsDeletedEpic } from '../hooks/use-epics';

/** `none` labels the empty choice. */
export function EpicSelect({
  none,
  ...select
}: Omit<SearchableSelectProps, 'options'> & { none: string }) {
  const { t } = useTranslation();
  const { data: epics } = useCompanyRows('epics', 'title');
  const { value } = select;
  const isDeleted = useIsDeletedEpic(value);
  // With 'e9' chosen but deleted and 'e1' loaded, the values are '', 'e9', 'e1'. Without the
  // middle entry the choice would have no label.
  const options = [
    { value: '', label: none },
    ...(value && isDeleted ? [{ value, label: t('tasks.board.deletedEpic') }] : []),
    ...(epics ?? []).map(({ id, title }) => ({ value: id, label: title ?? '' })),
  ];
  // `select` is spread last, so a caller's `placeholder` or `aria-label` replaces the one set
  // here.
  return (
    <SearchableSelect
      aria-label={t('tasks.detail.epic')}
      placeholder={none}
      options={options}
      {...select}
    />
  );
}
