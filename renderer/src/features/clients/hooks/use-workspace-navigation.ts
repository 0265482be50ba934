/*
 * Tracks which section of a client's workspace is open and carries out jumps to a panel. The
 * section lives in the UI store under the client's id, while scroll positions, the focused panel
 * and pending requests live in the hook. A jump notes the current place, selects the panel's
 * section and sets a scroll request, which goes to `usePanelAlignment` until it is released. A
 * section chosen by hand goes back to the place where it was left.
 */
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useClientPanelFocusRequest } from '@/hooks/use-client-panels';
import type { ClientSetupIntent, ClientSetupRequest } from '@/hooks/use-client-setup-intent';
import type { ClientPanelConfig } from '@/lib/client-panels';
import { isWorkspaceSection, sectionForPanel } from '@/lib/client-workspace-sections';
import { useViewQuerying } from '@/lib/query/view-activity';
import {
  type ClientWorkspaceSection,
  useClientDetailUiStore,
} from '@/stores/client-detail-ui-store';
import { type PanelTarget, scrollerOf, usePanelAlignment } from './use-panel-alignment';

interface ScrollRequest extends PanelTarget {
  /** A jump of the setup guide holds only for the account and contract it was made in. */
  readonly setupScope?: string;
}

const store = useClientDetailUiStore.getState;

/** Where the user is in a workspace: its section, and the jumps to a panel. */
export function useWorkspaceNavigation(
  clientId: string,
  panels: readonly ClientPanelConfig[],
  arePanelsKnown: boolean,
) {
  const pageRef = useRef<HTMLDivElement>(null);
  const stored = useClientDetailUiStore((state) => state.selectedSections[clientId]);
  const section = isWorkspaceSection(stored) ? stored : 'overview';
  const [focusedPanel, setFocusedPanel] = useState<string>();
  const [scrollRequest, setScrollRequest] = useState<ScrollRequest>();
  const [request, setRequest] = useState<ClientSetupRequest>();
  // Without a contract the text ends in `undefined`, so the scope changes once a contract arrives.
  const setupScope = `${useActorScope()}${useWorkspaceContract(clientId).contract?.id}`;

  const places = useRef(new Map<ClientWorkspaceSection, number>());
  const keepPlace = useCallback(() => {
    places.current.set(section, scrollerOf(pageRef.current)?.scrollTop ?? 0);
  }, [section]);

  // An id outside `panels` is dropped without a trace. An intent, or an entity to edit, gets a
  // fresh `requestId`, so asking twice for the same thing still makes a new request.
  function jump({ panelId, entityId }: PanelTarget, intent?: ClientSetupIntent): void {
    const panel = panels.find(({ id }) => id === panelId);
    if (!panel) return;
    const asked = intent ?? (entityId && { panelId: panel.id, action: 'edit' as const, entityId });
    if (asked) setRequest({ ...asked, requestId: crypto.randomUUID() });
    // Comes before the section changes, because the position is filed under the section still on
    // screen.
    keepPlace();
    store().selectSection(clientId, sectionForPanel(panelId, section));
    // The panel of the jump before may hold an open editor by now.
    if (focusedPanel) store().setPanelOpen(clientId, focusedPanel, true);
    setFocusedPanel(panelId);
    setScrollRequest({ panelId, entityId, ...(intent && { setupScope }) });
  }
  // Lets callbacks with a fixed identity reach the panels, section and scope of the latest commit.
  // The effect has no dependency list, since `jump` is a new function on each render.
  const latestJump = useRef(jump);
  useLayoutEffect(() => {
    latestJump.current = jump;
  });
  // The same for good: the cockpit, which is the larger part of the workspace, renders with it.
  const openPanel = useCallback(
    (panelId: string, entityId?: string) => latestJump.current({ panelId, entityId }),
    [],
  );
  const openSetupIntent = useCallback(
    (intent: ClientSetupIntent) => latestJump.current(intent, intent),
    [],
  );
  const openNotes = useCallback(() => openPanel('notes'), [openPanel]);

  const focusRequest = useClientPanelFocusRequest(clientId);
  useEffect(() => {
    // Waits for the panels, as `jump` would drop an id it can't find yet. Clearing the request
    // first means it is served once.
    if (!focusRequest || !arePanelsKnown) return;
    store().clearPanelFocusRequest();
    openPanel(focusRequest.panelId);
  }, [focusRequest, arePanelsKnown, openPanel]);

  const release = useCallback(() => setScrollRequest(undefined), []);
  // Follows the queries, so that a tab switch does not wait for the whole workspace to render.
  const isShown = useViewQuerying();
  // A plain jump has no scope and so matches. One made by the guide in scope A is withheld while
  // the scope is B.
  const inScope = (scrollRequest?.setupScope ?? setupScope) === setupScope;
  usePanelAlignment(pageRef, isShown && inScope ? scrollRequest : undefined, release);
  // The release is the effect's cleanup: it drops a pending jump when the view stops being shown.
  useEffect(() => (isShown ? release : undefined), [isShown, release]);

  const returning = useRef(false);
  // Only a choice by hand sets `returning`. A jump changes the section too, but its scroll target
  // is the panel. A section left at 400 comes back at 400, one not visited before at 0.
  useLayoutEffect(() => {
    if (!returning.current) return;
    returning.current = false;
    scrollerOf(pageRef.current)?.scrollTo({
      top: places.current.get(section) ?? 0,
      behavior: 'instant',
    });
  }, [section]);

  return {
    pageRef,
    section,
    focusedPanel,
    isJumping: scrollRequest !== undefined,
    setup: useMemo(() => ({ clientId, request }), [clientId, request]),
    openPanel,
    openNotes,
    selectSection: useCallback(
      (next: ClientWorkspaceSection) => {
        keepPlace();
        // Pressed again, the same one goes back to its top.
        if (next === section)
          scrollerOf(pageRef.current)?.scrollTo({ top: 0, behavior: 'instant' });
        // Stays false for the current section, since no change of section would follow to use it
        // up.
        returning.current = next !== section;
        store().selectSection(clientId, next);
        release();
      },
      [clientId, section, keepPlace, release],
    ),
    togglePanel: useCallback(
      (panelId: string, open: boolean) => {
        store().setPanelOpen(clientId, panelId, open);
        // Once toggled by hand, the panel loses its focus, so the next jump does not force it
        // open.
        setFocusedPanel((focused) => (focused === panelId ? undefined : focused));
      },
      [clientId],
    ),
    openSetupIntent,
  };
}
