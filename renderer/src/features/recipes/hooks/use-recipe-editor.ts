/*
 * Creates one `RecipeEditor` per mount and hands its state and actions to the editor page. State
 * flows out through `useSyncExternalStore`, while rows from the company list flow back in through
 * `editor.receive`. The actions go through `report`, which shows a toast for a rejection and runs
 * the success step only when the action resolves to true.
 */
import type { CompanyRecipeRow } from '@shared/nutrition/recipes';
import { use, useEffect, useState, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { currentActorScope } from '@/hooks/use-actor-scope';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { useUnsentGuard } from '@/hooks/use-unsent-guard';
import { EditorTabContext } from '@/lib/editors/editor-tab-context';
import { showErrorToast, showSuccessToast } from '@/lib/feedback';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { openTab, shownTab, useLayoutStore } from '@/stores/layout-store';
import { fieldsOf, RecipeEditor } from '../lib/recipe-editor';
import { NEW_RECIPE_TAB_ID, recipeTab } from '../lib/recipe-tabs';
import { useCompanyRecipes, useRecipeMutations } from './use-recipes';

const IMAGE_TYPES = ['jpg', 'jpeg', 'png', 'webp'];

/** Ties a `RecipeEditor` to its tab, the server and the toasts. Key the caller by account and recipe. */
export function useRecipeEditor(initial: CompanyRecipeRow | null) {
  const { t } = useTranslation();
  const tabId = use(EditorTabContext);
  const { userId = null, companyId = null } = useAuthStore();
  const mutations = useRecipeMutations();
  // The initialiser runs once per mount, so the account scope, the mutations and `initial` stay
  // those of the first render.
  const [editor] = useState(() => {
    const scope = currentActorScope();
    // Bypasses the query cache, because the check before a save needs the row as it is stored now.
    // A row of another company counts as missing.
    const read = async (id: string) =>
      unwrap(await ipc.recipes.listCompany()).find(
        (row) => row.id === id && row.company_id === companyId,
      );
    return new RecipeEditor(
      { ...mutations, read, isCurrent: () => currentActorScope() === scope },
      initial,
    );
  });
  const state = useSyncExternalStore(editor.subscribe, editor.getState);
  const list = useCompanyRecipes();
  const listed = list.data?.find(({ id }) => id === state.baseline?.id);
  const { isBusy } = editor;
  // `receive` ignores rows while the editor is busy. Depending on `isBusy` offers the row again
  // once a save or action ends.
  useEffect(() => {
    if (listed && !isBusy) editor.receive(listed);
  }, [editor, listed, isBusy]);
  useEditorTabTitle(state.baseline?.name);

  // Half a recipe would reach every client who may cook it.
  useUnsentGuard({
    isUnsent: state.isDirty,
    isSending: state.saves > 0,
    text: JSON.stringify(fieldsOf(state.values), null, 2),
    discard: () => editor.discard(),
  });

  function closeOwnTab(): void {
    if (tabId) useLayoutStore.getState().closeTab(tabId);
  }

  // A first save swaps the tab for new recipes for the recipe's own tab. Edits typed while the
  // save ran leave `isDirty` true, and then the tab stays open so that they are kept.
  function afterSave(): void {
    const { baseline, isDirty } = editor.getState();
    // The tab may be closed by now.
    if (tabId === NEW_RECIPE_TAB_ID && shownTab(tabId) && baseline && !isDirty) {
      openTab(recipeTab(baseline));
      closeOwnTab();
    }
    showSuccessToast(t('nutrition.recipes.saved'));
  }

  async function uploadStepImage(stepKey: string): Promise<void> {
    const [path] = unwrap(
      await ipc.files.select({
        filters: [{ name: t('nutrition.recipes.images'), extensions: IMAGE_TYPES }],
      }),
    );
    if (!path) return;
    const { id: imageMediaId } = unwrap(
      await ipc.files.uploadViaServer(path, undefined, { userId, companyId }),
    );
    // Builds on the values as they are after the upload, so text typed meanwhile is kept. If the
    // step has been removed by then, no key matches and the picture is attached to nothing.
    editor.edit(({ data }) => ({
      data: {
        ...data,
        steps: data.steps.map((step) => (step.key === stepKey ? { ...step, imageMediaId } : step)),
      },
    }));
  }

  // A result of false means that nothing was done, and it passes without a toast.
  const report = (action: Promise<boolean>, onDone?: () => void) =>
    action.then((isDone) => isDone && onDone?.(), showErrorToast);

  return {
    ...state,
    editor,
    isBusy,
    // Publishing also takes effect on a recipe whose newer contents weren't adopted.
    isPublished: (state.sourceChanged && listed ? listed : state.baseline)?.is_published ?? false,
    save: () => report(editor.save(), afterSave),
    publish: (next: boolean) =>
      report(editor.publish(next), () => {
        // Publishing sends only the id and the flag, so edits that are still unsaved get a
        // different message.
        const published = editor.getState().isDirty ? 'publishedSavedToast' : 'publishedToast';
        showSuccessToast(t(`nutrition.recipes.${next ? published : 'unpublishedToast'}`));
      }),
    reload: () => report(editor.reload(), () => void list.refetch()),
    remove: () => report(editor.delete(), closeOwnTab),
    addStepImage: (stepKey: string) => report(editor.upload(() => uploadStepImage(stepKey))),
  };
}

export type RecipeEditing = ReturnType<typeof useRecipeEditor>;
