/*
 * Finds the contribution of each feature folder and gathers them into one lookup per kind.
 */
import { type Contribution, gather } from './contribution';

/**
 * Eager, so the modules load along with this one and the lookups below are filled on import.
 */
const contributions = import.meta.glob<Contribution>('./*/contribution.ts', {
  eager: true,
  import: 'contribution',
});

export const PAGE_COMPONENTS = gather(contributions, 'pages');
export const SIDEBAR_COMPONENTS = gather(contributions, 'sidebars');
export const PANEL_COMPONENTS = gather(contributions, 'panels');
export const WORKSPACE_EMBEDS = gather(contributions, 'workspace');
export const SETTINGS_COMPONENTS = gather(contributions, 'settings');
export const DASHBOARD_COMPONENTS = gather(contributions, 'dashboards');
export const RIGHT_SIDEBAR_COMPONENTS = gather(contributions, 'rightSidebars');
