/*
 * Shows the library of surveys with its search, filters, folders and paging, and opens the form
 * for a new survey and the dialog for an intake link. The search text, type and status live here
 * as state and go into one query, whose result feeds both the table and the page navigation. The
 * same three values decide whether the list counts as filtered, which changes the folder bar and
 * the text of an empty list. The folders are read once and shared by the bar, the table and the
 * empty state, so that these agree.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { EmptyLibrary } from '@/components/library/empty-library';
import { LibraryFolderBar } from '@/components/library/library-folder-bar';
import { useTemplateFolders } from '@/components/library/use-template-folders';
import { ReadView } from '@/components/read-view';
import { Button, SearchInput, UIcon } from '@/components/ui';
import { CountBadge } from '@/components/ui/count-badge';
import { CustomSelect } from '@/components/ui/custom-select';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useCreateRequest } from '@/hooks/use-create-request';
import { AnamneseDialog } from '../components/links/anamnese-dialog';
import { CreateSurveyForm } from '../components/list/create-survey-form';
import { SurveyTable } from '../components/list/survey-table';
import { SurveyStatusFilter } from '../components/survey-status-filter';
import { useIntakeUnreadCount } from '../hooks/use-intake';
import { useSurveys } from '../hooks/use-surveys';
import { SURVEY_TYPES, type SurveyStatus, type SurveyType } from '../lib/survey-records';
import { openIntakeInbox } from '../lib/survey-tabs';

export function SurveyListPage() {
  const { t } = useTranslation();
  // Keeps the text exactly as typed, so that the field doesn't swallow a space between two words
  // while somebody is still typing.
  const [typed, setTyped] = useState('');
  // Null stands for no restriction, here and for the status. The select can't hold null, so it
  // shows it as 'all'.
  const [surveyType, setSurveyType] = useState<SurveyType | null>(null);
  const [status, setStatus] = useState<SurveyStatus | null>(null);
  const [isCreating, setCreating] = useState(false);
  const [isLinking, setLinking] = useState(false);
  // The query gets the trimmed text: “ sleep ” searches for “sleep”, and a field with nothing but
  // spaces doesn't count as a filter.
  const search = typed.trim();
  const isFiltered = Boolean(search || surveyType || status);
  const read = useSurveys({ search, surveyType, status });
  const folders = useTemplateFolders('survey');
  const unread = useIntakeUnreadCount();
  // Leads to the same form as the button. Setting true again while the form is open changes
  // nothing.
  useCreateRequest('survey', () => setCreating(true));

  // The form exists only while `isCreating` is true, so closing it drops what it holds in its own
  // state, whereas the link dialog stays mounted and is told by `open`. The type chosen in the
  // select is looked up in `SURVEY_TYPES` instead of being cast: a value that isn't in there, such
  // as the added 'all', becomes null and lifts the filter. The page navigation stands outside
  // `ReadView` and takes its paging from the same read as the table.
  return (
    <PageFrame
      title={t('nav.surveys')}
      actions={
        <>
          <Button variant="ghost" onClick={openIntakeInbox}>
            <UIcon name="tray-in" size={14} />
            {t('surveys.intake.title')}
            <CountBadge count={unread} />
          </Button>
          <Button variant="secondary" onClick={() => setLinking(true)}>
            <UIcon name="qr-code" size={14} />
            {t('surveys.list.intakeLink')}
          </Button>
          <Button disabled={isCreating} onClick={() => setCreating(true)}>
            <UIcon name="plus" size={14} />
            {t('surveys.list.new')}
          </Button>
        </>
      }
    >
      {isCreating && <CreateSurveyForm onClose={() => setCreating(false)} />}
      <div className="flex items-center gap-2">
        <SearchInput
          value={typed}
          onChange={setTyped}
          placeholder={t('surveys.searchPlaceholder')}
          className="w-80"
        />
        <CustomSelect
          aria-label={t('surveys.fields.type')}
          className="w-40"
          value={surveyType ?? 'all'}
          options={[
            { value: 'all', label: t('surveys.list.allTypes') },
            ...SURVEY_TYPES.map((type) => ({ value: type, label: t(`surveys.type.${type}`) })),
          ]}
          onChange={(chosen) => setSurveyType(SURVEY_TYPES.find((type) => type === chosen) ?? null)}
        />
        <SurveyStatusFilter value={status} onChange={setStatus} className="w-40" />
      </div>
      <LibraryFolderBar folders={folders} searchActive={isFiltered} />
      <ReadView read={read}>
        {(surveys) =>
          surveys.length > 0 ? (
            <div className="@container">
              <SurveyTable surveys={surveys} folders={folders} />
            </div>
          ) : (
            <EmptyLibrary
              folders={folders}
              isNarrowed={isFiltered}
              icon="clipboard"
              title={t('surveys.noSurveys')}
              description={t(isFiltered ? 'surveys.companyList.noMatch' : 'surveys.list.emptyDesc')}
            />
          )
        }
      </ReadView>
      <PageNavigation paging={read.paging} />
      <AnamneseDialog open={isLinking} onClose={() => setLinking(false)} />
    </PageFrame>
  );
}
