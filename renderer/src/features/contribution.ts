import type { AiChatView } from '@shared/ai/chat-view';
import type { SetVideoReference } from '@shared/chat/set-video-reference';
import type { ComponentType } from 'react';
import type { ClientPanelId } from '@/lib/client-panels';
import type { ActivitySection } from '@/lib/tabs/sections';
import type { SettingsSection } from '@/lib/tabs/settings-sections';
import type { TabParams } from '@/lib/tabs/tab';
import type { TabType } from '@/lib/tabs/tab-types';

export interface PageProps {
  readonly params: TabParams;
}

export interface PanelProps {
  readonly clientId: string;
  /** Hides the shell's sidebar; absent while it is hidden. */
  readonly onExpandWorkspace?: (() => void) | undefined;
}

export interface SettingsPageProps {
  readonly section: SettingsSection;
  /** Limits the section `ai` to one client. */
  readonly clientId?: string | undefined;
}

type Screens<Name extends string, Props = object> = {
  readonly [Each in Name]?: ComponentType<Props>;
};

/** What other features show inside a client's workspace, beside its panels. */
export interface WorkspaceEmbeds {
  /** Above the panels of the overview. */
  readonly cockpit?: ComponentType<{
    clientId: string;
    onOpenPanel: (panelId: ClientPanelId) => void;
    /** Unfolds a plan in its panel. */
    onOpenPlan: (panelId: ClientPanelId, planId: string) => void;
    /** A jump is under way: rows loading above its destination would push it away. */
    pauseAutoPaging: boolean;
  }>;
  /** In the header. */
  readonly messageAction?: ComponentType<{ clientId: string; clientName: string }>;
  readonly taskAction?: ComponentType<{ clientId: string }>;
  /** At each exercise of a performed session. */
  readonly sessionPrescription?: ComponentType<{ sessionId: string; sessionExerciseId: string }>;
  /** Below the notes on a set's video. */
  readonly setVideoChat?: ComponentType<{
    reference: SetVideoReference;
    disabled: boolean;
    onOpened: () => void;
  }>;
  /** On the page of sleep. */
  readonly sleepPerformance?: ComponentType<{ clientId: string }>;
  /** Above the contracts of a client who has several. */
  readonly engagementRibbon?: ComponentType<{ clientId: string }>;
}

/** The screens that a feature adds to the window, declared in its `contribution.ts`. */
export interface Contribution {
  readonly pages?: Screens<TabType, PageProps>;
  readonly sidebars?: Screens<ActivitySection>;
  readonly panels?: Screens<ClientPanelId, PanelProps>;
  readonly workspace?: WorkspaceEmbeds;
  readonly settings?: Screens<SettingsSection, SettingsPageProps>;
  readonly dashboards?: Screens<'owner' | 'manager' | 'trainer'>;
  /** A popped-out window names the view of its one tab; the main window's follows its layout. */
  readonly rightSidebars?: Screens<'ai' | 'notifications', { readonly view?: AiChatView }>;
}

/** Merges one kind of screen from all features, by path. No name may be given twice. */
export function gather<Kind extends keyof Contribution>(
  contributions: Readonly<Record<string, Contribution>>,
  kind: Kind,
): NonNullable<Contribution[Kind]> {
  const owners = new Map<string, string>();
  for (const [file, contribution] of Object.entries(contributions)) {
    for (const name of Object.keys(contribution[kind] ?? {})) {
      const owner = owners.get(name);
      if (owner) throw new Error(`Both ${owner} and ${file} contribute ${kind}["${name}"]`);
      owners.set(name, file);
    }
  }
  // No prototype: names also come from storage, and "constructor" is not a screen.
  return Object.assign(
    Object.create(null),
    ...Object.values(contributions).map((each) => each[kind]),
  );
}
