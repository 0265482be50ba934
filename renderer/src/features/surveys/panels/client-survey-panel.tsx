/*
 * Lists the surveys of one client in the workspace and lets a coach assign, replace for a day or
 * delete them. An outer component first obtains the client's contract, and the inner one then does
 * the work with both ids. One read of the client's surveys feeds the list and the picker for
 * replacements, and it also holds back assigning until it has data. Two pieces of state decide
 * which dialog is open.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, UIcon } from '@/components/ui';
import { WithWorkspaceContract } from '@/components/with-workspace-contract';
import type { PanelProps } from '@/features/contribution';
import { FeatureOverrideToolbar } from '@/features/day-overrides/components/feature-override-toolbar';
import { useCalendarNavigation } from '@/hooks/use-calendar-navigation';
import { useClientSetupIntent, useOncePerRequest } from '@/hooks/use-client-setup-intent';
import { AssignSurveyDialog } from '../components/client/assign-survey-dialog';
import { ClientSurveyRow } from '../components/client/client-survey-row';
import { surveyReplacePicker } from '../components/client/survey-replace-picker';
import { DeleteSurveyDialog } from '../components/delete-survey-dialog';
import { useClientSurveys } from '../hooks/use-surveys';
import type { SurveyListItem } from '../lib/survey-records';

/**
 * The inner panel is rendered from the callback, so it can rely on having a contract id and its
 * hooks needn't deal with a missing one.
 */
export function ClientSurveyPanelWrapper({ clientId }: PanelProps) {
  return (
    <WithWorkspaceContract clientId={clientId}>
      {({ id }) => <ClientSurveyPanel clientId={clientId} contractId={id} />}
    </WithWorkspaceContract>
  );
}

function ClientSurveyPanel({ clientId, contractId }: { clientId: string; contractId: string }) {
  const { t } = useTranslation();
  const read = useClientSurveys(clientId);
  const [isAssigning, setAssigning] = useState(false);
  // Holds the whole survey, not just its id, so the dialog still has what it shows when a fresh
  // read no longer contains the survey. Undefined means that no deletion is being asked about.
  const [doomed, setDoomed] = useState<SurveyListItem>();
  const calendar = useCalendarNavigation(clientId, 'surveys');
  const request = useClientSetupIntent('surveys', clientId, contractId);
  // The request is handed over only once the surveys are loaded, the same condition that enables
  // the button. Passed earlier, it could be used up before the panel is ready. Actions other than
  // 'create' open nothing.
  useOncePerRequest(
    read.data ? request : undefined,
    ({ action }) => action === 'create' && setAssigning(true),
  );

  // Before the first data arrives the picker works with an empty list. After a failed read the
  // assign dialog may stay open, but is disabled. The empty state is hidden while assigning, since
  // its invitation to assign a survey has already been followed. The delete dialog stands outside
  // `ReadView`, so it doesn't depend on what the list is showing at that moment.
  return (
    <div className="flex max-w-rows flex-col gap-3">
      <div className="flex items-start justify-end gap-2">
        <div className="min-w-0 flex-1">
          <FeatureOverrideToolbar
            feature="survey"
            clientContractId={contractId}
            featureLabel={t('nav.surveys')}
            replacePicker={surveyReplacePicker(read.data ?? [])}
            calendar={calendar}
          />
        </div>
        <Button
          variant="secondary"
          size="sm"
          disabled={isAssigning || !read.data}
          onClick={() => setAssigning(true)}
        >
          <UIcon name="plus" size={14} />
          {t('surveys.panel.assign')}
        </Button>
      </div>
      {isAssigning && (
        <AssignSurveyDialog
          clientId={clientId}
          contractId={contractId}
          disabled={read.error !== null}
          onClose={() => setAssigning(false)}
        />
      )}
      <ReadView read={read}>
        {(surveys) =>
          surveys.length > 0 ? (
            <ul className="divide-y divide-hairline">
              {surveys.map((survey) => (
                <ClientSurveyRow
                  key={survey.id}
                  survey={survey}
                  clientId={clientId}
                  onDelete={() => setDoomed(survey)}
                />
              ))}
            </ul>
          ) : (
            !isAssigning && (
              <EmptyState
                icon="list-multiple-choice"
                title={t('surveys.noSurveys')}
                description={t('surveys.panel.emptyDesc')}
              />
            )
          )
        }
      </ReadView>
      {doomed && <DeleteSurveyDialog survey={doomed} onClose={() => setDoomed(undefined)} />}
    </div>
  );
}
