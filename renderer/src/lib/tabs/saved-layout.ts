/*
 * Rebuilds a saved layout from JSON field by field, so fields that nobody reads here are dropped.
 * Small readers return a value with its type or throw through `checked`; the readers for tabs and
 * panes combine them, and savedLayout combines those. An error at any depth unwinds to
 * parseSavedLayout, so callers get a complete layout or null.
 */
import { isFiniteNumber, isOneOf, isRecord, isText } from '@shared/core/guards';
import { adoptTab } from './tab';

/** Throws for anything else: a layout that is damaged somewhere is given up as a whole. */
function checked<T>(isValid: (value: unknown) => value is T, value: unknown): T {
  if (isValid(value)) return value;
  throw new TypeError('The saved layout is damaged');
}

const record = (value: unknown) => checked(isRecord, value);
const list = (value: unknown) => checked((each): each is unknown[] => Array.isArray(each), value);
const text = (value: unknown) => checked(isText, value);
const optionalText = (value: unknown) => (value === undefined ? value : text(value));
const size = (value: unknown) => checked(isFiniteNumber, value);
const flag = (value: unknown) => checked((each) => typeof each === 'boolean', value);

const isSection = (value: unknown) => isOneOf(['ai', 'notifications', 'chat'], value);

/**
 * Keeps the names and passes each value through `read`, so a single bad value throws for the whole
 * record.
 */
const eachOf = <T>(value: unknown, read: (field: unknown) => T): Record<string, T> =>
  Object.fromEntries(Object.entries(record(value)).map(([name, field]) => [name, read(field)]));

function savedTab(value: unknown) {
  const { id, type, params, title, titleKey, icon, pinned } = record(value);
  // The fields are checked before adoptTab sees them. Params must be a flat record of texts: a
  // nested object among them costs the whole layout.
  const request = adoptTab({
    id: text(id),
    type: text(type),
    params: eachOf(params, text),
    title: text(title),
    titleKey: optionalText(titleKey),
    icon: optionalText(icon),
  });
  // Drafts live in the pages, so none survives a restart.
  return { ...request, pinned: flag(pinned), dirty: false };
}

function savedPane(value: unknown) {
  const { id, tabs, activeTabId } = record(value);
  // Null is a valid active tab, for a pane without tabs; a missing field is not.
  return {
    id: text(id),
    tabs: list(tabs).map(text),
    activeTabId: activeTabId === null ? null : text(activeTabId),
  };
}

function savedLayout(value: unknown) {
  const layout = record(value);
  // Without a pane, no tab could open.
  const [firstPane, ...otherPanes] = list(layout.panes);
  // With an empty list, firstPane is undefined and savedPane throws on it, so a result has at
  // least one pane.
  return {
    tabs: eachOf(layout.tabs, savedTab),
    panes: [savedPane(firstPane), ...otherPanes.map(savedPane)],
    activePaneId: text(layout.activePaneId),
    sidebarVisible: flag(layout.sidebarVisible),
    sidebarWidth: size(layout.sidebarWidth),
    rightSidebarVisible: flag(layout.rightSidebarVisible),
    rightSidebarWidth: size(layout.rightSidebarWidth),
    rightSidebarSection: checked(isSection, layout.rightSidebarSection),
    bottomPanelVisible: flag(layout.bottomPanelVisible),
    bottomPanelHeight: size(layout.bottomPanelHeight),
  };
}

/** The part of the layout that survives a restart. */
export type SavedLayout = ReturnType<typeof savedLayout>;

/** Drops everything else; null when there is none. */
export function parseSavedLayout(json: string): SavedLayout | null {
  // Parsing stays inside the block because broken JSON throws as well.
  try {
    return savedLayout(JSON.parse(json));
  } catch {
    return null;
  }
}
