import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, SearchInput, Spinner } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useWorkoutTemplates } from '../../hooks/use-workout-templates';
import { ChoiceList } from './choice-list';

const SEARCH_ABOVE = 5;

export function TemplateList({
  selectedId,
  onSelect,
}: {
  selectedId: string | null;
  onSelect: (id: string) => void;
}) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const list = useWorkoutTemplates(search.trim(), { followNavigation: false });
  const isEmpty = !list.isLoading && !list.error && list.total === 0;
  if (isEmpty && !search)
    return (
      <EmptyState
        icon="clipboard"
        title={t('workouts.plans.noTemplates')}
        description={t('workouts.plans.createTemplateFirst')}
      />
    );
  return (
    <div className="flex flex-col gap-2">
      {(search || list.total > SEARCH_ABOVE) && (
        <SearchInput
          value={search}
          onChange={setSearch}
          placeholder={t('workouts.plans.searchTemplates')}
        />
      )}
      {list.isLoading && <Spinner size="sm" />}
      {list.error && (
        <ErrorState
          title={t('templateFolders.loadTemplatesError')}
          error={list.error}
          onRetry={list.refetch}
          retryDisabled={list.isFetching}
        />
      )}
      {isEmpty && (
        <p className="text-foreground-muted">{t('workouts.plans.noMatchingTemplates')}</p>
      )}
      <ChoiceList
        label={t('workouts.plans.templates')}
        items={list.templates}
        selectedId={selectedId}
        onSelect={onSelect}
      />
      <PageNavigation paging={list.paging} />
    </div>
  );
}
