/*
 * Edits one questionnaire, either a template or one that belongs to a client. The loader reads the
 * record and its draft, and chooses between the builder and a notice that the questionnaire no
 * longer exists. The builder keeps the view mode and the state of the JSON itself; name, settings
 * and form go into the draft through change and editForm. Header, settings and workspace all draw
 * from that one draft.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Badge, EmptyState, ErrorState, Input } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import type { PageProps } from '@/features/contribution';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useRetained } from '@/hooks/use-retained';
import { cn } from '@/lib/cn';
import { describeFixedDates } from '@/lib/rrule/rrule-utils';
import { type BuilderMode, BuilderWorkspace } from '../components/builder/builder-workspace';
import { SurveySettings } from '../components/builder/survey-settings';
import { SurveyStatusBadge } from '../components/survey-badges';
import { useScheduleStart } from '../hooks/use-schedule-start';
import { useSurveyDraft } from '../hooks/use-survey-draft';
import { useAnsweredSurvey } from '../hooks/use-surveys';
import { isHeadedByName, type SurveyDraft } from '../lib/survey-draft';
import type { SurveyDetail } from '../lib/survey-records';

/**
 * Also the order in which the header offers the modes.
 */
const MODES: readonly BuilderMode[] = ['visual', 'json', 'preview'];

/**
 * The key mounts everything anew for another questionnaire, so neither the retained record nor the
 * state of the builder carries over from the one before.
 */
export const SurveyBuilderPage = ({ params: { surveyId = '', clientId } }: PageProps) => (
  <Loader key={surveyId} surveyId={surveyId} clientId={clientId} />
);

function Loader({ surveyId, clientId }: { surveyId: string; clientId: string | undefined }) {
  const { read, draft, ...editor } = useSurveyDraft(surveyId);
  // What is typed outlives a questionnaire that a colleague deletes meanwhile.
  const survey = useRetained(read.data);
  const personName = usePersonNameResolver();
  const client = clientId && personName(clientId);
  // Takes the stored name, not the draft, so the title follows once a new name has been saved and
  // read back.
  useEditorTabTitle(read.data?.name, clientId);
  // Three outcomes: a stored record opens the builder; null after an earlier successful read keeps
  // the builder open, marked as gone; null from the start shows the notice. As long as there is no
  // draft, nothing is drawn.
  return (
    <ReadView read={read}>
      {(stored) =>
        survey ? (
          draft && <Builder {...editor} {...{ survey, draft, client }} isGone={stored === null} />
        ) : (
          <Gone surveyId={surveyId} />
        )
      }
    </ReadView>
  );
}

/**
 * Looks the questionnaire up by a second query, because the first one returned null and cannot
 * tell whether it was a template.
 */
function Gone({ surveyId }: { surveyId: string }) {
  const { t } = useTranslation();
  const { survey } = useAnsweredSurvey(surveyId);
  // The list shows no questionnaires of clients.
  const isListed = survey?.clientContractId === null;
  // The hint about the list waits for that lookup: an undefined contract, as during loading, is
  // not null and so gives no hint.
  return (
    <EmptyState
      icon="clipboard"
      title={t('surveys.builder.notFound')}
      description={isListed && t('surveys.builder.archived')}
      className="py-24"
    />
  );
}

/**
 * The rest of what useSurveyDraft returns passes through unchanged. Its read is replaced by the
 * retained survey, and the draft is required here because the loader has checked it.
 */
type BuilderProps = Omit<ReturnType<typeof useSurveyDraft>, 'read' | 'draft'> & {
  survey: SurveyDetail;
  isGone: boolean;
  draft: SurveyDraft;
  /** Who answers it, unless it is a template. */
  client: string | undefined;
};

function Builder({ survey, draft, client, isGone, ...editor }: BuilderProps) {
  // Here change takes single fields of the draft, such as the name or the settings, while editForm
  // takes a function from the old form to the new one.
  const { status, isDenied, change, editForm } = editor;
  const { t } = useTranslation();
  const [mode, setMode] = useState<BuilderMode>('visual');
  // Reported by the workspace. While it is true the mode switch is disabled, so nobody leaves text
  // that cannot be turned into a form.
  const [hasBadJson, setBadJson] = useState(false);
  const isTemplate = survey.clientContractId === null;
  const firstDay = useScheduleStart(survey);
  // Decided before the first letter: a half-typed name may happen to be a heading worded differently.
  const renamesHeading = useRef(false);
  // Runs on each keystroke. If name and heading were both "Weekly" on focus, typing "Monthly"
  // changes both; if the heading was "Month", only the name changes.
  function rename(name: string): void {
    change({ name });
    if (renamesHeading.current) editForm((form) => ({ ...form, title: name }));
  }
  // An emptied name field shows an error but still goes into the draft, so that a name can be
  // cleared and typed again.
  return (
    <div className="@container flex h-full flex-col">
      <header className="flex shrink-0 flex-wrap items-start gap-3 border-hairline border-b px-6 py-2.5">
        <span className="flex h-8 items-center">
          {isTemplate ? (
            <SurveyStatusBadge status={survey.status} />
          ) : (
            <Badge>
              {client ?? t('surveys.builder.clientSurvey')}
              {!survey.isActive && ` · ${t('surveys.row.isOff')}`}
            </Badge>
          )}
        </span>
        <div className="w-80">
          <Input
            aria-label={t('surveys.fields.name')}
            className="font-semibold"
            value={draft.name}
            error={draft.name.trim() ? undefined : t('surveys.validation.nameRequired')}
            onFocus={() => {
              // Measured anew on each focus, so a heading edited in between counts the next time.
              // A ref is enough, since nothing drawn depends on it.
              renamesHeading.current = isHeadedByName(draft);
            }}
            onChange={({ target }) => rename(target.value)}
          />
        </div>
        <span
          role="status"
          className={cn(
            'flex-1 text-2xs leading-8',
            status === 'saved' ? 'text-success-ink' : 'text-warning-ink',
          )}
        >
          {status !== 'idle' && t(`surveys.builder.status.${status}`)}
        </span>
        <Segments
          aria-label={t('common.view')}
          value={mode}
          disabled={hasBadJson}
          options={MODES.map((value) => ({ value, label: t(`surveys.builder.modes.${value}`) }))}
          onChange={setMode}
        />
      </header>
      {isGone && (
        <p role="status" className="px-6 py-2">
          {t('editorNotice.deleted')}
        </p>
      )}
      {isDenied && (
        <ErrorState
          variant="compact"
          title={t('common.saveFailed')}
          message={t('surveys.builder.noPermission')}
          className="mx-6 my-2"
        />
      )}
      <BuilderWorkspace
        surveyId={survey.id}
        schema={draft.schema}
        mode={mode}
        editForm={editForm}
        onBadJson={setBadJson}
      >
        <SurveySettings
          surveyId={survey.id}
          isTemplate={isTemplate}
          isPublished={survey.isActive}
          description={draft.description}
          recurrence={draft.recurrence}
          time={draft.time}
          firstDay={firstDay}
          dates={describeFixedDates(survey.specificDates)}
          onChange={change}
        />
      </BuilderWorkspace>
    </div>
  );
}
