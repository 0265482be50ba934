/*
 * Fills the general library sidebar with the habit library. Each entry is described by its kind
 * and schedule, joined by a dot, and one extra item opens the library's list with the request to
 * create a habit template.
 */
import { useTranslation } from 'react-i18next';
import { SidebarNavItem } from '@/components/layout/sidebar-nav';
import { openLibraryList } from '@/components/library/plain-library';
import { PlainLibrarySidebar } from '@/components/library/plain-library-sidebar';
import { habitKindLabel, habitScheduleLabel } from '../lib/habit-labels';
import { HABIT_LIBRARY } from '../lib/habit-library';

export function HabitsSidebar() {
  const { t } = useTranslation();
  return (
    <PlainLibrarySidebar
      library={HABIT_LIBRARY}
      describe={(item) => `${habitKindLabel(t, item.kind)} · ${habitScheduleLabel(item, t)}`}
    >
      <SidebarNavItem
        icon="plus"
        onClick={() => openLibraryList(HABIT_LIBRARY, { create: 'habit-template' })}
      >
        {t('habits.sidebar.newTemplate')}
      </SidebarNavItem>
    </PlainLibrarySidebar>
  );
}
