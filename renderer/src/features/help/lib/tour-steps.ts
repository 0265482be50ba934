/*
 * Defines the stops of the tour in order, each with a name, the anchor to frame and a visit
 * function that opens its place. The name also selects the texts, the index is what the progress
 * stores, and the anchor's prefix decides whether the step needs a client.
 */
import type { ClientPanelId } from '@/lib/client-panels';
import { clientTab, screenTab } from '@/lib/tabs/tab-requests';
import { useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { openTab } from '@/stores/layout-store';

export interface TourClient {
  readonly id: string;
  readonly name: string;
}

/** Opens a client's workspace at one of its panels, or at its overview. */
const workspace = (panel?: ClientPanelId) => (client?: TourClient) => {
  // With no client, as with an empty roster, the step opens nothing and the present tab stays.
  if (!client) return;
  if (!panel) useClientDetailUiStore.getState().selectSection(client.id, 'overview');
  openTab(clientTab(client.id, client.name), { panel });
};

/**
 * Takes a client only to ignore it, so that useTour can call visit alike for each step.
 */
const screen =
  (...tab: Parameters<typeof screenTab>) =>
  (_client?: TourClient) =>
    void openTab(screenTab(...tab));

/** An anchor is the value of a `data-coach-tour` attribute. */
export const TOUR_STEPS = [
  { name: 'today', anchor: 'nav-overview', visit: screen('dashboard', 'desktopNav.overview') },
  { name: 'clients', anchor: 'nav-clients', visit: screen('client-list', 'nav.clients') },
  { name: 'planning', anchor: 'client-workoutPlan', visit: workspace('workoutPlan') },
  { name: 'calendar', anchor: 'client-calendar', visit: workspace('calendar') },
  { name: 'feedback', anchor: 'client-message', visit: workspace() },
  { name: 'tasks', anchor: 'nav-tasks', visit: screen('task-board', 'nav.tasks') },
  { name: 'more', anchor: 'nav-help', visit: screen('help', 'nav.help') },
] as const;

/**
 * Index 6 for the seven stops above. It also bounds a stored step, so a shorter list makes
 * progress beyond its end unreadable.
 */
export const LAST_STEP = TOUR_STEPS.length - 1;

export const isClientBound = (anchor: string): boolean => anchor.startsWith('client-');
