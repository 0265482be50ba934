import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { Dialog, ErrorState, SearchInput, Select } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { Segments } from '@/components/ui/segments';
import { useLibrarySelection } from '@/hooks/use-library-selection';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { combineReads } from '@/lib/query/read-state';
import { useQueryClient } from '@/lib/query/view-query';
import type { BulkPickerProps } from '../../hooks/use-bulk-action';
import {
  assignTemplate,
  PLAN_ENTITIES,
  TEMPLATE_ENTITIES,
  type TemplateType,
} from '../../lib/assign-template';

const KINDS = Object.keys(TEMPLATE_ENTITIES) as TemplateType[];

const toOption = ({ id, name }: { id: string; name?: string | null }) => ({
  value: id,
  label: name ?? '',
});

interface TemplatePickerProps extends BulkPickerProps {
  onEdit: () => void;
}

export function TemplatePicker(props: TemplatePickerProps) {
  const { count, isBusy, failure, onRun, onEdit, onCancel } = props;
  const { t } = useTranslation();
  const cache = useQueryClient();
  const [choice, setChoice] = useState({ kind: 'workout' as TemplateType, search: '', id: '' });
  const { kind, search, id } = choice;
  const table = TEMPLATE_ENTITIES[kind];
  const page = useLibraryTemplates(
    { kind, table, mapItem: toOption, order: { orderBy: 'name', orderDir: 'ASC' } },
    search.trim(),
    { followNavigation: false },
  );
  const selection = useLibrarySelection(table, id);
  const template = selection.error ? null : selection.data;
  const { error, refetch } = combineReads(page, selection);
  const isOffPage = template && !page.templates.some(({ value }) => value === template.id);

  function submit(): void {
    if (!template) return;
    const action = assignTemplate(cache, {
      kind,
      id,
      name: template.name ?? '',
      description: template.description ?? null,
    });
    onRun({ action, writes: PLAN_ENTITIES[kind], toastKey: 'templateAssigned' });
  }

  return (
    <Dialog
      open
      onClose={onCancel}
      dismissable={!isBusy}
      title={t('clients.list.assignTemplate')}
      description={t('clients.list.selectedCount', { count })}
      footer={
        <DialogButtons
          label={t('clients.list.assign')}
          isBusy={isBusy}
          disabled={!template}
          error={failure}
          onCancel={onCancel}
          onConfirm={submit}
        />
      }
    >
      <fieldset disabled={isBusy} className="flex min-w-0 flex-col gap-3">
        <div className="flex">
          <Segments
            aria-label={t('clients.list.templateKind')}
            options={KINDS.map((value) => ({ value, label: t(`clients.list.${value}Template`) }))}
            value={kind}
            onChange={(next) => {
              setChoice({ kind: next, search: '', id: '' });
              onEdit();
            }}
          />
        </div>
        <SearchInput
          autoFocus
          value={search}
          placeholder={t('common.search')}
          onChange={(text) => setChoice({ ...choice, search: text })}
        />
        <Select
          aria-label={t('clients.list.chooseTemplate')}
          placeholder={t(page.isLoading ? 'common.loading' : 'clients.list.chooseTemplate')}
          disabled={page.isLoading || page.error !== null}
          options={[...(isOffPage ? [toOption(template)] : []), ...page.templates]}
          value={id}
          onChange={({ target }) => setChoice({ ...choice, id: target.value })}
        />
        {kind === 'nutrition' && (
          <p className="text-foreground-muted">{t('clients.list.replacesNutrition')}</p>
        )}
        {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
        <PageNavigation paging={page.paging} />
      </fieldset>
    </Dialog>
  );
}
