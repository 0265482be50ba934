import { z } from 'zod/mini';
import { adoptTab } from './tab';

const savedTab = z.pipe(
  z.object({
    id: z.string(),
    type: z.string(),
    params: z.record(z.string(), z.string()),
    title: z.string(),
    titleKey: z.optional(z.string()),
    icon: z.optional(z.string()),
    pinned: z.boolean(),
  }),
  // Drafts live in the pages, so none survives a restart.
  z.transform((tab) => ({ ...adoptTab(tab), pinned: tab.pinned, dirty: false })),
);

const savedPane = z.object({
  id: z.string(),
  tabs: z.array(z.string()),
  activeTabId: z.nullable(z.string()),
});

/** The part of the layout that survives a restart. Parsing drops everything else. */
export const savedLayout = z.object({
  tabs: z.record(z.string(), savedTab),
  panes: z.array(savedPane).check(z.minLength(1)),
  activePaneId: z.string(),
  sidebarVisible: z.boolean(),
  sidebarWidth: z.number(),
  rightSidebarVisible: z.boolean(),
  rightSidebarWidth: z.number(),
  rightSidebarSection: z.enum(['ai', 'notifications', 'chat']),
  bottomPanelVisible: z.boolean(),
  bottomPanelHeight: z.number(),
});

export type SavedLayout = z.output<typeof savedLayout>;
