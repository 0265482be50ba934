/*
 * Remembers for each client which panels are open and which section and contract were chosen, and
 * passes on requests to focus a panel. The three records are persisted; the focus request lives
 * only in memory. Setters copy the record they change and leave the other entries alone. An
 * account reset empties all four.
 */
import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { onAccountReset } from './account-reset';
import { followOtherWindows } from './follow-other-windows';

export type ClientWorkspaceSection = 'overview' | 'planning' | 'history' | 'profile';

/** One panel's wish that the workspace around it open another. */
export interface PanelFocusRequest {
  readonly clientId: string;
  readonly panelId: string;
  /** Grows, so that asking twice is seen twice. */
  readonly seq: number;
}

interface ClientDetailMemory {
  /** Only panels that the user has opened or closed. */
  readonly openPanels: Readonly<Record<string, boolean>>;
  /** By company and client. */
  readonly selectedContracts: Readonly<Record<string, string>>;
  readonly selectedSections: Readonly<Record<string, ClientWorkspaceSection>>;
}

export interface ClientDetailUiState extends ClientDetailMemory {
  readonly focusRequest: PanelFocusRequest | undefined;
  selectSection(clientId: string, section: ClientWorkspaceSection): void;
  selectContract(scope: string, contractId: string): void;
  isPanelOpen(clientId: string, panelId: string, fallback: boolean): boolean;
  setPanelOpen(clientId: string, panelId: string, open: boolean): void;
  requestPanelFocus(clientId: string, panelId: string): void;
  clearPanelFocusRequest(): void;
}

/**
 * Without a company the scope begins with a colon: client `c1` gives `:c1`, apart from the same
 * client under a company.
 */
export const contractScope = (companyId: string | undefined, clientId: string): string =>
  `${companyId ?? ''}:${clientId}`;

export const panelKey = (clientId: string, panelId: string): string => `${clientId}::${panelId}`;

/** How the user left each client's workspace. */
export const useClientDetailUiStore = create<ClientDetailUiState>()(
  persist(
    (set, get) => ({
      openPanels: {},
      selectedContracts: {},
      selectedSections: {},
      focusRequest: undefined,
      // Sections are filed by client alone, while `selectContract` files under whatever scope its
      // caller passes. Reader and writer must therefore build that scope alike.
      selectSection: (clientId, section) =>
        set(({ selectedSections }) => ({
          selectedSections: { ...selectedSections, [clientId]: section },
        })),
      selectContract: (scope, contractId) =>
        set(({ selectedContracts }) => ({
          selectedContracts: { ...selectedContracts, [scope]: contractId },
        })),
      // Only a missing entry yields the fallback. A stored false counts, so a panel that the user
      // closed stays closed even where the fallback is true.
      isPanelOpen: (clientId, panelId, fallback) =>
        get().openPanels[panelKey(clientId, panelId)] ?? fallback,
      setPanelOpen: (clientId, panelId, open) =>
        set(({ openPanels }) => ({
          openPanels: { ...openPanels, [panelKey(clientId, panelId)]: open },
        })),
      // Counts on from the request still in place: two in a row get 1 and 2, so the second differs
      // even for the same panel. After `clearPanelFocusRequest` the count starts at 1 again, with
      // undefined in between.
      requestPanelFocus: (clientId, panelId) =>
        set(({ focusRequest }) => ({
          focusRequest: { clientId, panelId, seq: (focusRequest?.seq ?? 0) + 1 },
        })),
      clearPanelFocusRequest: () => set({ focusRequest: undefined }),
    }),
    {
      name: 'quorvandel-client-detail-ui',
      // A request is an event: restored, it would open a panel that nobody asked for.
      partialize: ({ openPanels, selectedContracts, selectedSections }): ClientDetailMemory => ({
        openPanels,
        selectedContracts,
        selectedSections,
      }),
    },
  ),
);

followOtherWindows(useClientDetailUiStore);
// Names the data fields only; `setState` merges, so the actions stay. `persist` also writes the
// emptied records, and a reload doesn't bring the old ones back.
onAccountReset(() =>
  useClientDetailUiStore.setState({
    openPanels: {},
    selectedContracts: {},
    selectedSections: {},
    focusRequest: undefined,
  }),
);
