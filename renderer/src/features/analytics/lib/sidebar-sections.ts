/*
 * Decides which analytics links a viewer sees and under which section titles. The full table is
 * built once at module load by two small builder functions, and each call of `sectionsFor` filters
 * it into new section objects, so the table itself stays as it was.
 */
import type { IconName } from '@/components/ui/uicon';
import type { TabParams } from '@/lib/tabs/tab';
import type { TabType } from '@/lib/tabs/tab-types';
import type { PageRole } from '@/stores/auth-store';
import type { words } from '../components/analytics-sidebar.words';

type Texts = (typeof words)['analytics']['sidebar'];

export interface SidebarLink {
  /** Also the id of its tab and the key of its texts. */
  readonly id: keyof Texts['links'];
  readonly tabType: TabType;
  readonly icon: IconName;
  readonly roles?: readonly PageRole[];
  readonly params?: TabParams;
}

interface SidebarSection {
  readonly title: keyof Texts['sections'];
  readonly links: readonly SidebarLink[];
}

const OWNER = ['owner'] as const;
const LEADS = ['owner', 'manager'] as const;

/**
 * One string serves as both link id and tab type, so the intersection type admits only ids that
 * are also tab types. Leaving out `roles` shows the link to everybody.
 */
const link = (id: SidebarLink['id'] & TabType, icon: IconName, roles?: SidebarLink['roles']) => ({
  id,
  tabType: id,
  icon,
  roles,
});

/**
 * Both rollup links open the same tab type, so the id carries the dimension to keep them apart, as
 * in `goals-rollup-manager`, and `params` tells the tab which one to show.
 */
const goalRollup = (
  dimension: 'manager' | 'trainer',
  roles: SidebarLink['roles'],
): SidebarLink => ({
  id: `goals-rollup-${dimension}`,
  tabType: 'goals-rollup',
  icon: 'bullseye-arrow',
  roles,
  params: { dimension },
});

const SECTIONS: readonly SidebarSection[] = [
  { title: 'Dashboard', links: [link('dashboard', 'dashboard')] },
  {
    title: 'Portfolio',
    links: [
      link('analytics-portfolio', 'chart-bar'),
      link('analytics-churn', 'alert-triangle', OWNER),
    ],
  },
  {
    title: 'Business',
    links: [
      link('analytics-revenue', 'dollar', LEADS),
      link('analytics-cohort', 'chart-bar', LEADS),
      link('analytics-funnel', 'filter', LEADS),
      link('analytics-staff', 'users', LEADS),
      link('analytics-team-activity', 'clock', LEADS),
    ],
  },
  {
    title: 'Goals',
    links: [
      goalRollup('manager', OWNER),
      goalRollup('trainer', LEADS),
      link('goals-timeline', 'time-past', LEADS),
    ],
  },
  {
    title: 'Training',
    links: [
      link('analytics-exercise', 'chart-line'),
      link('analytics-prs', 'medal'),
      link('analytics-volume', 'dumbbell'),
    ],
  },
  {
    title: 'Engagement',
    links: [
      link('analytics-engagement', 'pulse'),
      link('analytics-communication', 'chat'),
      link('analytics-surveys', 'clipboard'),
    ],
  },
];

/**
 * Without a role, only unrestricted links remain. Sections left empty are dropped with their
 * titles: a manager keeps two links under Goals, while a role that is neither owner nor manager
 * loses Business and Goals whole.
 */
export const sectionsFor = (role: PageRole | undefined): readonly SidebarSection[] =>
  SECTIONS.map(({ title, links }) => ({
    title,
    links: links.filter(({ roles }) => !roles || (role && roles.includes(role))),
  })).filter(({ links }) => links.length > 0);
