import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Concerned } from '@/components/concerned';
import { DialogButtons } from '@/components/dialog-buttons';
import { Dialog, ErrorState, SearchInput, Select } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { Segments } from '@/components/ui/segments';
import { type ForManyProps, type Named, useForMany } from '@/hooks/use-for-many';
import { useLibrarySelection } from '@/hooks/use-library-selection';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { nameList } from '@/lib/name-list';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useQuery, useQueryClient } from '@/lib/query/view-query';
import {
  assignTemplate,
  PLAN_ENTITIES,
  TEMPLATE_ENTITIES,
  type TemplateType,
} from '../../lib/assign-template';
import { CURRENT_TEMPLATES } from '../../lib/current-templates';

const KINDS = Object.keys(TEMPLATE_ENTITIES) as TemplateType[];

const toOption = ({ id, name }: { id: string; name?: string | null }) => ({
  value: id,
  label: name ?? '',
});

export function TemplatePicker(props: ForManyProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const { left, failure, isBusy, run, close } = useForMany(props);
  const effect = (key: 'holders' | 'ending', concerned: readonly Named[]) =>
    concerned.length > 0 && (
      <p className="wrap-anywhere text-foreground-muted">
        {t(`clients.list.${key}`, {
          count: concerned.length,
          names: nameList(t, concerned),
        })}
      </p>
    );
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
  const clientIds = left.map((client) => client.id);
  const current = useQuery({
    queryKey: queryKeys.entity.library(PLAN_ENTITIES[kind], { currentOf: clientIds }, true),
    queryFn: () => CURRENT_TEMPLATES[kind](clientIds),
    // Or whoever just got the template would be named as left out.
    enabled: !isBusy,
  });
  const { error, refetch } = combineReads(page, selection, current);
  const isOffPage = template && !page.templates.some(({ value }) => value === template.id);

  const templatesOf = (client: Named) => current.data?.get(client.id) ?? [];
  const missing = left.filter((client) => !templatesOf(client).includes(id));
  const holders = left.filter((client) => !missing.includes(client));
  const ending =
    kind === 'nutrition' ? missing.filter((client) => templatesOf(client).length > 0) : [];

  function submit(): void {
    if (!template) return;
    const { name, description = null } = template;
    const chosen = { kind, id, name: name ?? '', description };
    void run(
      {
        write: (client) => assignTemplate(cache, chosen, client.id),
        entities: [PLAN_ENTITIES[kind]],
        done: ({ length: count }) => t('clients.bulk.templateAssigned', { count }),
      },
      missing,
    );
  }

  return (
    <Dialog
      open
      onClose={close}
      dismissable={!isBusy}
      title={t('clients.list.assignTemplate')}
      description={<Concerned left={left} failure={failure} />}
      footer={
        <DialogButtons
          label={t('clients.list.assign')}
          isBusy={isBusy}
          disabled={!template || !current.data || missing.length === 0}
          onCancel={close}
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
            onChange={(next) => setChoice({ kind: next, search: '', id: '' })}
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
        {template && effect('holders', holders)}
        {template && effect('ending', ending)}
        {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
        <PageNavigation paging={page.paging} />
      </fieldset>
    </Dialog>
  );
}
