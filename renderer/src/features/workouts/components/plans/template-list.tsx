import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TemplateChoice } from '@/components/library/template-choice';
import { EmptyState } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { useWorkoutTemplates } from '../../hooks/use-workout-templates';

export function TemplateList(choice: {
  selectedId: string | null;
  onSelect: (id: string) => void;
}) {
  const { t } = useTranslation();
  const [search, setSearch] = useState<string | null>(null);
  const query = useWorkoutTemplates(search?.trim() ?? '', { followNavigation: false });
  return (
    <TemplateChoice
      table="workoutTemplates"
      {...choice}
      label={t('workouts.plans.templates')}
      items={query.templates}
      query={query}
      search={search}
      searchPlaceholder={t('workouts.plans.searchTemplates')}
      onSearch={setSearch}
      empty={
        search ? (
          <EmptyNote>{t('workouts.plans.noMatchingTemplates')}</EmptyNote>
        ) : (
          <EmptyState
            icon="clipboard"
            title={t('workouts.plans.noTemplates')}
            description={t('workouts.plans.createTemplateFirst')}
          />
        )
      }
    />
  );
}
