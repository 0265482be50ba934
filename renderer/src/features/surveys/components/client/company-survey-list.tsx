/*
 * Lists the company's surveys page by page for picking one, with a search field once there are
 * enough of them. The typed text goes trimmed into useSurveys, whose result decides between error,
 * spinner, empty note and list. The chosen id belongs to the parent.
 */
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, SearchInput, Spinner } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useSurveys } from '../../hooks/use-surveys';
import { SurveyChoice } from '../survey-choice';

/**
 * Exclusive: five surveys show no search field, six do.
 */
const SEARCH_ABOVE = 5;

export function CompanySurveyList({
  chosenId,
  onChoose,
}: {
  chosenId: string | undefined;
  /** Undefined once a search may have hidden the chosen one, which nobody should assign unseen. */
  onChoose: (id: string | undefined) => void;
}) {
  const { t } = useTranslation();
  /** Null until somebody types: a field that was just cleared must not vanish under the cursor. */
  const [typed, setTyped] = useState<string | null>(null);
  // Text of mere spaces counts as no search, which also selects the wording of the empty list.
  const search = typed?.trim() ?? '';
  const {
    data: surveys,
    paging,
    error,
    isFetching,
    refetch,
  } = useSurveys({ search, followNavigation: false });

  // The order matters: an error comes first, because without data the spinner would otherwise turn
  // for ever, and the length can be read only once surveys exist.
  function body(): ReactNode {
    if (error) {
      return (
        <ErrorState
          title={t('templateFolders.loadTemplatesError')}
          error={error}
          onRetry={refetch}
          retryDisabled={isFetching}
        />
      );
    }
    if (!surveys) return <Spinner size="sm" className="m-4 self-center" />;
    if (surveys.length === 0) {
      return (
        <EmptyState
          icon="list-multiple-choice"
          title={t('surveys.noSurveys')}
          description={t(search ? 'surveys.companyList.noMatch' : 'templateFolders.createFirst')}
        />
      );
    }
    return (
      <div className="-mx-2 max-h-80 overflow-y-auto">
        {surveys.map((survey) => (
          <SurveyChoice
            key={survey.id}
            survey={survey}
            chosen={survey.id === chosenId}
            onChoose={() => onChoose(survey.id)}
          />
        ))}
      </div>
    );
  }

  return (
    <div className="flex flex-col gap-2">
      {(typed !== null || (surveys?.length ?? 0) > SEARCH_ABOVE) && (
        <SearchInput
          value={typed ?? ''}
          onChange={(text) => {
            // From here on typed is a string, so the field stays even when a search leaves a
            // single result.
            setTyped(text);
            onChoose(undefined);
          }}
          placeholder={t('surveys.searchPlaceholder')}
          className="max-w-80"
        />
      )}
      {body()}
      <PageNavigation paging={paging} />
    </div>
  );
}
