/*
 * Shows the title and the actions of the recipe editor, along with the dialogs that some of them
 * need. The state of the recipe comes from the editing object, and the actions call back into it.
 * Save and publish run at once, while deleting and reloading ask for confirmation first. Giving
 * the recipe to a client builds a personal copy from the current values.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ConfirmDialog, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import type { RecipeEditing } from '../hooks/use-recipe-editor';
import { toPersonalRecipeData } from '../lib/personal-recipe';
import { effectiveMacros } from '../lib/recipe-data';
import { fieldsOf, refusalOf } from '../lib/recipe-editor';
import { AssignRecipeDialog } from './assign-recipe-dialog';
import { PublicationBadge } from './recipe-cards';

interface RecipeHeaderProps {
  editing: RecipeEditing;
  canWrite: boolean;
  canDelete: boolean;
}

/**
 * Without a baseline the recipe counts as new: the heading says so, and deleting, giving and
 * publishing aren't offered. Saving doesn't depend on the baseline, but needs canWrite and
 * something changed.
 */
export function RecipeHeader({ editing, canWrite, canDelete }: RecipeHeaderProps) {
  const { t } = useTranslation();
  const { editor, baseline, values, isBusy, isPublished, action } = editing;
  // One value for the three dialogs, so that no two can be open together.
  const [dialog, setDialog] = useState<'assign' | 'reload' | 'delete' | null>(null);
  const close = () => setDialog(null);
  // A recipe that refusalOf objects to can't be given away, nor can one with an action under way.
  // The button and the open dialog both obey this.
  const cannotGive = isBusy || refusalOf(values) !== null;

  // The heading takes its name from the baseline and the assign dialog from the values, so the two
  // can differ during editing. canSubmit asks the editor itself when the user confirms, since
  // isBusy may have changed after the last render. In the payload, id and data follow the spread
  // and therefore win over fields of the same name. The macros are the effective ones, so the copy
  // gets derived nutrients as well as typed ones.
  return (
    <>
      <header className="flex h-13 shrink-0 items-center gap-2 border-hairline border-b px-6">
        <h1 title={baseline?.name} className="truncate font-semibold text-base">
          {baseline?.name ?? t('nutrition.recipes.new')}
        </h1>
        <span className="mr-auto flex">
          <PublicationBadge isPublished={isPublished} />
        </span>
        {baseline && (
          <>
            {canDelete && (
              <GlyphButton
                icon="trash"
                label={t('nutrition.recipes.delete')}
                disabled={isBusy}
                onClick={() => setDialog('delete')}
              />
            )}
            <Button variant="ghost" disabled={cannotGive} onClick={() => setDialog('assign')}>
              {t('nutrition.recipes.giveToClient')}
            </Button>
            {canWrite && (
              <Button
                variant="secondary"
                title={t('nutrition.recipes.publishHint')}
                loading={action === 'publish'}
                disabled={isBusy}
                onClick={() => editing.publish(!isPublished)}
              >
                {t(isPublished ? 'nutrition.recipes.unpublish' : 'nutrition.recipes.publish')}
              </Button>
            )}
          </>
        )}
        {canWrite && (
          <Button loading={editing.saves > 0} disabled={!editing.isDirty} onClick={editing.save}>
            {t('common.save')}
          </Button>
        )}
      </header>
      {editing.sourceChanged && (
        <div
          role="alert"
          className="flex min-h-9 shrink-0 items-center gap-2 border-hairline border-b px-6"
        >
          <UIcon name="alert-triangle" className="text-warning-ink" />
          <p className="flex-1">{t('nutrition.recipes.sourceChanged')}</p>
          <Button
            variant="secondary"
            size="sm"
            loading={action === 'reload'}
            disabled={isBusy}
            onClick={() => setDialog('reload')}
          >
            {t('nutrition.recipes.reload')}
          </Button>
        </div>
      )}
      {dialog === 'assign' && (
        <AssignRecipeDialog
          recipeName={values.name}
          disabled={cannotGive}
          canSubmit={() => !editor.isBusy}
          buildPayload={(id) => ({
            ...fieldsOf(values),
            id,
            data: toPersonalRecipeData(values.data, effectiveMacros(values.data)),
          })}
          onClose={close}
        />
      )}
      {(dialog === 'reload' || dialog === 'delete') && (
        <ConfirmDialog
          open
          variant="danger"
          title={t(`nutrition.recipes.${dialog}`)}
          message={t(`nutrition.recipes.${dialog}Message`)}
          confirmLabel={t(`nutrition.recipes.${dialog}`)}
          onCancel={close}
          onConfirm={() => {
            // Closes first, so the dialog is gone while the action runs and can't be confirmed
            // twice. The header then shows the progress, as a loading reload button or as disabled
            // buttons. The promise isn't awaited here.
            close();
            void (dialog === 'reload' ? editing.reload() : editing.remove());
          }}
        />
      )}
    </>
  );
}
