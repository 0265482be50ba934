import type { ClientWorkspaceSection } from '@/stores/client-detail-ui-store';
import type { IconName } from '@/styles/icon-names';
import { type ClientPanelId, SECTION_PANELS } from './client-panels';

export const CLIENT_WORKSPACE_SECTIONS: readonly { id: ClientWorkspaceSection; icon: IconName }[] =
  [
    { id: 'overview', icon: 'home' },
    { id: 'planning', icon: 'calendar' },
    { id: 'history', icon: 'chart-line-up' },
    { id: 'profile', icon: 'user' },
  ];

export const isWorkspaceSection = (value: unknown): value is ClientWorkspaceSection =>
  CLIENT_WORKSPACE_SECTIONS.some(({ id }) => id === value);

/** A panel that the section doesn't list comes after all that it does. */
export function panelOrder(panelId: string, section: ClientWorkspaceSection): number {
  const listed: readonly string[] = SECTION_PANELS[section];
  return listed.includes(panelId) ? listed.indexOf(panelId) : listed.length;
}

/** A panel that no section lists yet stays reachable in the profile. */
export function panelSections(
  panelId: string,
): [ClientWorkspaceSection, ...ClientWorkspaceSection[]] {
  const [first = 'profile', ...others] = CLIENT_WORKSPACE_SECTIONS.map(({ id }) => id).filter(
    (section) => SECTION_PANELS[section].some((id) => id === panelId),
  );
  return [first, ...others];
}

export function sectionForPanel(
  panelId: string,
  current: ClientWorkspaceSection,
): ClientWorkspaceSection {
  const sections = panelSections(panelId);
  return sections.includes(current) ? current : sections[0];
}

/** Until the user decides otherwise: the whole overview, and the first panel of the others. */
export const isOpenByDefault = (panelId: ClientPanelId): boolean =>
  SECTION_PANELS.overview.includes(panelId) ||
  Object.values(SECTION_PANELS).some(([first]) => first === panelId);
