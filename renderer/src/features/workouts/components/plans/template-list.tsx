/*
 * Offers the workout templates as a list with a search. The search text is kept here and trimmed
 * for the query, while the selected ID and its handler come from the caller.
 */
import { type ComponentProps, useState } from 'react';
import { TemplateChoice } from '@/components/library/template-choice';
import { useWorkoutTemplates } from '../../hooks/use-workout-templates';

export function TemplateList(
  choice: Pick<ComponentProps<typeof TemplateChoice>, 'selectedId' | 'onSelect'>,
) {
  const [search, setSearch] = useState<string | null>(null);
  const query = useWorkoutTemplates(search?.trim() ?? '', { followNavigation: false });
  return (
    <TemplateChoice
      {...choice}
      icon="clipboard"
      table="workoutTemplates"
      items={query.templates}
      query={query}
      search={search}
      onSearch={setSearch}
    />
  );
}
