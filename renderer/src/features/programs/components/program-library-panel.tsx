/*
 * Shows the programs already adopted into a client's contract and, below them, the catalogue to
 * adopt from. The outer panel waits for the contracts and mounts the body only when there is one
 * to write to. The body reads adoptions and catalogue separately, each with its own `ReadView`,
 * and keeps two choices: the template whose adoption form is open and the plan that is being
 * edited.
 */
import type { ProgramTemplate } from '@shared/programs/program-template';
import { catalogLanguage } from '@shared/training/activity-catalogue';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PAGE_COMPONENTS } from '@/features/registry';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useProgramAdoptions, useProgramCatalog } from '../hooks/use-program-adoptions';
import { AdoptedProgram } from './adopted-program';
import { AdoptionForm } from './adoption-form';

/** Ready-made programs: adopting one writes ordinary phases and plans into the client's contract. */
export function ProgramLibraryPanel({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const scope = useActorScope();
  // `contracts` is the read and `contract` the one to work in. The notice that there is none
  // appears inside `ReadView`, so it is not shown before the contracts were read.
  const { contract, contracts } = useWorkspaceContract(clientId);
  // The body is keyed by actor and contract. When either changes it mounts anew, so an open form
  // or plan cannot carry over to another contract.
  return (
    <section aria-label={t('programs.title')} className="flex flex-col gap-3">
      <h3 className="font-semibold">{t('programs.title')}</h3>
      <ReadView read={contracts}>
        {() =>
          contract ? (
            <ProgramLibraryBody
              key={scope + contract.id}
              clientId={clientId}
              contractId={contract.id}
            />
          ) : (
            <p className="text-foreground-muted">{t('programs.noContract')}</p>
          )
        }
      </ReadView>
    </section>
  );
}

function ProgramLibraryBody({ clientId, contractId }: { clientId: string; contractId: string }) {
  const { t, i18n } = useTranslation();
  const language = catalogLanguage(i18n.language);
  const catalog = useProgramCatalog();
  const adoptions = useProgramAdoptions(contractId);
  // One id for the whole catalogue, so at most one form is open: choosing another template closes
  // the first form.
  const [chosenId, setChosenId] = useState<string>();
  // Set by an adopted program through `onEditPlan`, and cleared by the close button above the
  // editor.
  const [planId, setPlanId] = useState<string>();
  // The editor comes from the page registry instead of a direct import. If the registry has no
  // such entry, a chosen plan opens nothing.
  const PlanEditor = PAGE_COMPONENTS['workout-template'];
  // Adoptions can be shown before the catalogue was read, or for a template that it does not list.
  // The name is then the id.
  const nameOf = (id: string) =>
    catalog.data?.find(({ template }) => template.id === id)?.template.name[language] ?? id;

  // Called as a function, not used as a component. A component defined in here would be a new type
  // on each render, and React would remount the open form and lose what was typed.
  const offer = (template: ProgramTemplate) => (
    <li key={template.id} className="border-hairline border-b py-2 last:border-0">
      <div className="flex items-center gap-4">
        <div className="min-w-0 flex-1">
          <p className="font-medium">{template.name[language]}</p>
          <p className="text-foreground-muted">{template.description[language]}</p>
        </div>
        <Button
          variant="secondary"
          size="sm"
          disabled={chosenId === template.id}
          onClick={() => setChosenId(template.id)}
        >
          {t('programs.choose')}
        </Button>
      </div>
      {chosenId === template.id && (
        <AdoptionForm
          clientId={clientId}
          contractId={contractId}
          template={template}
          onClose={() => setChosenId(undefined)}
        />
      )}
    </li>
  );

  return (
    <>
      <ReadView read={adoptions}>
        {(records) =>
          records.map((record) => (
            <AdoptedProgram
              key={record.id}
              record={record}
              name={nameOf(record.program.snapshot.source.id)}
              onEditPlan={setPlanId}
            />
          ))
        }
      </ReadView>
      {planId && PlanEditor && (
        <div className="flex flex-col rounded-card border border-hairline">
          <div className="mt-2 mr-2 self-end">
            <GlyphButton
              icon="close"
              label={t('programs.closeEditor')}
              onClick={() => setPlanId(undefined)}
            />
          </div>
          <PlanEditor params={{ templateId: planId, mode: 'plan' }} />
        </div>
      )}
      <ReadView read={catalog}>
        {(entries) => (
          <ul className="max-w-160">{entries.map(({ template }) => offer(template))}</ul>
        )}
      </ReadView>
    </>
  );
}
