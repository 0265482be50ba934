/*
 * Picks a survey of another client as the source of a copy, in two steps: first the client, then
 * one of that client's surveys. The parent owns the choice and receives a whole new CopySource at
 * each step. The client at hand is excluded from the picker.
 */
import { useTranslation } from 'react-i18next';
import { ClientPicker } from '@/components/library/client-picker';
import { ReadView } from '@/components/read-view';
import { EmptyNote } from '@/components/ui/empty-note';
import { useOnlyChoice } from '@/hooks/use-only-choice';
import { useClientSurveys } from '../../hooks/use-surveys';
import { SurveyChoice } from '../survey-choice';

export interface CopySource {
  readonly clientId: string | null;
  /**
   * Belongs to clientId. Picking a client sends an object without it, so a survey of the client
   * before cannot remain chosen.
   */
  readonly surveyId?: string;
}

interface SourceProps {
  source: CopySource;
  onChange: (source: CopySource) => void;
}

export function CopyFromClientTab({
  ownClientId,
  source,
  onChange,
}: SourceProps & { ownClientId: string }) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-col gap-1">
      <p className="font-medium">{t('clients.planList.copyFrom')}</p>
      <ClientPicker
        value={source.clientId}
        excludeIds={[ownClientId]}
        placeholder={t('surveys.copyTab.pickClient')}
        onChange={(clientId) => onChange({ clientId })}
      />
      {source.clientId && (
        <>
          <p className="mt-3 font-medium">{t('surveys.copyTab.selectSurvey')}</p>
          <SourceSurveys source={source} onChange={onChange} />
        </>
      )}
    </div>
  );
}

function SourceSurveys({ source, onChange }: SourceProps) {
  const { t } = useTranslation();
  const read = useClientSurveys(source.clientId);
  // Spreads the source to keep its clientId, since onChange replaces the object and does not
  // merge.
  const choose = (surveyId: string) => onChange({ ...source, surveyId });
  // Gets an empty list until the read has data, so there is nothing to choose from before then.
  useOnlyChoice(read.data ?? [], source.surveyId, choose);
  return (
    <ReadView read={read}>
      {(surveys) =>
        surveys.length === 0 ? (
          <EmptyNote>{t('surveys.copyTab.noClientSurveys')}</EmptyNote>
        ) : (
          <div className="-mx-2 max-h-50 overflow-y-auto">
            {surveys.map((survey) => (
              <SurveyChoice
                key={survey.id}
                survey={survey}
                chosen={survey.id === source.surveyId}
                onChoose={() => choose(survey.id)}
              />
            ))}
          </div>
        )
      }
    </ReadView>
  );
}
