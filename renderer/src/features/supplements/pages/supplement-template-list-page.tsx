/*
 * Lists the supplement templates and lets the user create or delete them. The list's create button
 * and a 'supplement-template' create request both set one flag, which mounts the dialog. A
 * submitted form becomes a new row, and the editor opens on that row.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { openTemplateEditor } from '@/components/library/plain-library';
import { PlainLibraryList } from '@/components/library/plain-library-list';
import { Badge } from '@/components/ui';
import { useCreateRequest } from '@/hooks/use-create-request';
import { notePlanEditorSource } from '@/lib/usage/plan-editor-usage';
import { CreateTemplateDialog } from '../components/create-template-dialog';
import {
  useCreateSupplementTemplate,
  useDeleteSupplementTemplate,
} from '../hooks/use-supplement-templates';
import type { SupplementTemplateFormData } from '../lib/supplement-forms';
import { SUPPLEMENT_LIBRARY } from '../lib/supplement-library';

export function SupplementTemplateListPage() {
  const { t } = useTranslation();
  const [isCreating, setCreating] = useState(false);
  const createTemplate = useCreateSupplementTemplate().mutateAsync;
  const deleteTemplate = useDeleteSupplementTemplate().mutateAsync;
  useCreateRequest('supplement-template', () => setCreating(true));

  async function create({ name, description }: SupplementTemplateFormData): Promise<void> {
    // An empty description goes out as null. If the save rejects, nothing below runs, so the
    // dialog stays open and no editor opens.
    const row = await createTemplate({ name, description: description || null });
    setCreating(false);
    // Needs the id of the saved row, so it can only come after the save.
    notePlanEditorSource(row.id, 'blank');
    openTemplateEditor(SUPPLEMENT_LIBRARY, row);
  }

  return (
    <>
      <PlainLibraryList
        library={SUPPLEMENT_LIBRARY}
        onCreate={() => setCreating(true)}
        onDelete={deleteTemplate}
        badges={({ itemCount: count }) =>
          count !== undefined && <Badge>{t('supplements.supplementCount', { count })}</Badge>
        }
      />
      {isCreating && <CreateTemplateDialog onClose={() => setCreating(false)} onSubmit={create} />}
    </>
  );
}
