/*
 * Reads the clipboard on a shortcut, analyses it and puts a useful result into a small store, from
 * which the modal draws itself. `isModalOpen` and `analysis` are set and cleared together.
 */
import { create } from 'zustand';
import { useKeyboard } from '@/hooks/use-keyboard';
import { onAccountReset } from '@/stores/account-reset';
import { analyzeClipboard, type ClipboardAnalysis } from './analyze-clipboard';

interface ClipboardPasteState {
  readonly isModalOpen: boolean;
  readonly analysis: ClipboardAnalysis | undefined;
  openModal(analysis: ClipboardAnalysis): void;
  closeModal(): void;
}

export const useClipboardPasteStore = create<ClipboardPasteState>((set) => ({
  isModalOpen: false,
  analysis: undefined,
  openModal: (analysis) => set({ isModalOpen: true, analysis }),
  closeModal: () => set({ isModalOpen: false, analysis: undefined }),
}));

// Copied content of one account must not stay on screen after a reset.
onAccountReset(() => useClipboardPasteStore.getState().closeModal());

async function offerClipboard(): Promise<void> {
  try {
    // Reading rejects if access is denied; the error is then logged and no dialog opens.
    const analysis = analyzeClipboard(await navigator.clipboard.readText());
    if (analysis.type === 'empty' || analysis.type === 'text') return;
    useClipboardPasteStore.getState().openModal(analysis);
  } catch (error) {
    console.error('Failed to read clipboard:', error);
  }
}

/** Ctrl+Shift+V offers what can be done with the copied text. */
export function useClipboardPaste(): void {
  useKeyboard('ctrl+shift+v', offerClipboard, { label: 'Smart Paste', category: 'Edit' });
}
