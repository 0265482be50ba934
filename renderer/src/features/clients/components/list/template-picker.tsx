/*
 * Lets the user choose a template and assigns it to several clients at once. The kind decides
 * which library is searched; the chosen template is then read by its id, and its effects on the
 * clients still left are worked out and listed before anything is written. Confirming hands the
 * write to `useForMany`, together with only those clients who are missing the template. That hook
 * also supplies the busy state, which locks the form and keeps the dialog from being dismissed.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Concerned } from '@/components/concerned';
import { DialogButtons } from '@/components/dialog-buttons';
import { Dialog, ErrorState, SearchInput, Select } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { Segments } from '@/components/ui/segments';
import { type ForManyProps, useForMany } from '@/hooks/use-for-many';
import { useLibrarySelection } from '@/hooks/use-library-selection';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { nameList } from '@/lib/name-list';
import { combineReads } from '@/lib/query/read-state';
import { useQueryClient } from '@/lib/query/view-query';
import { useTemplateEffects } from '../../hooks/use-template-effects';
import {
  assignTemplate,
  PLAN_ENTITIES,
  TEMPLATE_ENTITIES,
  type TemplateType,
} from '../../lib/assign-template';

/**
 * The order of the keys is the order of the segments. Each kind needs a wording named after it,
 * such as `workoutTemplate`.
 */
const KINDS = Object.keys(TEMPLATE_ENTITIES) as TemplateType[];

/**
 * The order in which the notes appear. Each name is both a key of `effects` and a key under
 * `clients.list`, so a new one needs both.
 */
const EFFECTS = ['uncontracted', 'holders', 'ending', 'goingOn', 'doubled', 'hidden'] as const;

const toOption = ({ id, name }: { id: string; name?: string | null }) => ({
  value: id,
  label: name ?? '',
});

export function TemplatePicker(props: ForManyProps) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const { left, failure, isBusy, run, close } = useForMany(props);
  // Kind, search and id are kept together so that a change of kind clears the other two in one
  // step: an id from one library means nothing in another. Typing a search keeps the chosen id.
  const [choice, setChoice] = useState({ kind: 'workout' as TemplateType, search: '', id: '' });
  const { kind, search, id } = choice;
  const table = TEMPLATE_ENTITIES[kind];
  const page = useLibraryTemplates(
    { kind, table, mapItem: toOption, order: { orderBy: 'name', orderDir: 'ASC' } },
    search.trim(),
    { followNavigation: false },
  );
  // Read by id and not looked up on the page, since a search or another page may no longer contain
  // the chosen template.
  const selection = useLibrarySelection(table, id);
  // A failed read counts as no template, even if older data is at hand, and so disables the
  // confirm button.
  const template = selection.error ? null : selection.data;
  // While it runs, whoever just got the template would be named as left out.
  const { missing, effects, ...read } = useTemplateEffects(kind, id, left, !isBusy);
  const { error, refetch } = combineReads(page, selection, read);
  // If "Sleep" is chosen and the search then returns a page without it, its option is put in front
  // of the page's. Otherwise the select would hold a value that none of its options has.
  const isOffPage = template && !page.templates.some(({ value }) => value === template.id);

  function submit(): void {
    if (!template) return;
    const { name, description = null } = template;
    // Taken once at submit, so that every client of the run gets the same template. The default
    // for the description only replaces undefined; null stays null.
    const chosen = { kind, id, name: name ?? '', description };
    // Passes `missing` instead of everyone left, so those whom the effects leave out are not
    // written to.
    void run(
      {
        write: (client) => assignTemplate(cache, chosen, client.id),
        entities: [PLAN_ENTITIES[kind]],
        // Counts the list that the run hands over, not all clients the dialog was opened for.
        done: ({ length: count }) => t('clients.bulk.templateAssigned', { count }),
      },
      missing,
    );
  }

  // Confirming needs a loaded template, known effects and at least one client to write to. Until
  // the effects are known, `missing` is not yet a basis for writing.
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
          disabled={!template || !read.isKnown || missing.length === 0}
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
        {template &&
          EFFECTS.map(
            (effect) =>
              effects[effect].length > 0 && (
                <p key={effect} className="wrap-anywhere text-foreground-muted">
                  {t(`clients.list.${effect}`, {
                    count: effects[effect].length,
                    names: nameList(t, effects[effect]),
                  })}
                </p>
              ),
          )}
        {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
        <PageNavigation paging={page.paging} />
      </fieldset>
    </Dialog>
  );
}
