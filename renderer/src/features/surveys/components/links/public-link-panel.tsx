/*
 * Manages the public links of a survey template in the builder's side section. TemplateLinks reads
 * the links, and body picks what to show for the state of that read. The rows call back to switch,
 * delete or show a link. Two dialogs hang off the section: one creates a link for this survey, the
 * other shows the address and QR code of an existing one.
 */
import type { SurveyPublicLink } from '@shared/surveys/intake';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { Button, Dialog, ErrorState, Spinner, UIcon } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { useDeleteSurveyLink, useSurveyLinks, useUpdateSurveyLink } from '../../hooks/use-intake';
import { useSurveyDetail } from '../../hooks/use-surveys';
import { describeLinkError } from '../../lib/intake-errors';
import { SideSection } from '../builder/side-section';
import { AnamneseDialog } from './anamnese-dialog';
import { LinkRow } from './link-row';
import { PublicFormGaps } from './public-form-gaps';
import { ResultStep } from './result-step';

export interface PublicLinkPanelProps {
  surveyId: string;
  isTemplate: boolean;
  isPublished: boolean;
}

/**
 * For a survey that is not a template nothing is mounted, so neither the links nor the survey are
 * read from here.
 */
export const PublicLinkPanel = ({ isTemplate, ...props }: PublicLinkPanelProps) =>
  isTemplate && <TemplateLinks {...props} />;

function TemplateLinks({ surveyId, isPublished }: Omit<PublicLinkPanelProps, 'isTemplate'>) {
  const { t } = useTranslation();
  // The links are read for published templates only. The hook itself has to run on each render, so
  // the condition goes in as an option.
  const links = useSurveyLinks(surveyId, { enabled: isPublished });
  // Undefined until the survey has loaded. The list of links does not wait for it.
  const schema = useSurveyDetail(surveyId).data?.configuration;
  const [isAdding, setAdding] = useState(false);
  // Holds the link as it was on the click, and undefined closes the dialog.
  const [shownLink, setShownLink] = useState<SurveyPublicLink>();
  const updateLink = useUpdateSurveyLink();
  const deleteLink = useDeleteSurveyLink();
  // The catch turns a failure into a toast, so the promise given to DeleteButton resolves either
  // way.
  const remove = ({ id }: SurveyPublicLink) =>
    deleteLink.mutateAsync(id).catch(() => toast.error(t('surveys.publicLink.deleteFailed')));

  // Sends the opposite of the value the row was drawn with. The switch shows link.is_active, so it
  // follows the link's data and not the click.
  const toggle = ({ id, is_active }: SurveyPublicLink) =>
    updateLink.mutateAsync({ id, patch: { is_active: !is_active } }).catch((error: unknown) => {
      // The error is mapped to its own message, because switching on can be refused for reasons
      // the user should read. params fills the message's placeholders.
      const { messageKey, params } = describeLinkError(error);
      toast.error(t(messageKey, params));
    });

  // The order of the checks matters. An unpublished template comes first, since its disabled read
  // has no data and would otherwise end at the spinner. An error comes before the data, so a
  // failed later read replaces the list with a retry.
  function body(): ReactNode {
    if (!isPublished)
      return <p className="text-foreground-muted">{t('surveys.publicLink.draftEmpty')}</p>;
    if (links.error) {
      return (
        <ErrorState
          variant="compact"
          title={t('surveys.publicLink.loadFailed')}
          error={links.error}
          onRetry={() => links.refetch()}
          retryDisabled={links.isFetching}
        />
      );
    }
    if (!links.data) return <Spinner size="sm" />;
    if (links.data.length === 0) return <EmptyNote>{t('surveys.publicLink.empty')}</EmptyNote>;
    return (
      <>
        <PublicFormGaps schema={schema} />
        <ul className="flex flex-col gap-2">
          {links.data.map((link) => (
            <LinkRow
              key={link.id}
              link={link}
              onToggle={() => toggle(link)}
              onQr={() => setShownLink(link)}
              onDelete={() => remove(link)}
            />
          ))}
        </ul>
      </>
    );
  }

  // Adding waits until the links have been read successfully. The surveyId given to AnamneseDialog
  // makes it start at the settings, as the template is already known here.
  return (
    <SideSection
      title={t('surveys.publicLink.heading')}
      actions={
        isPublished && (
          <Button
            variant="ghost"
            size="sm"
            className="-mr-2"
            disabled={!links.isSuccess}
            onClick={() => setAdding(true)}
          >
            <UIcon name="plus" size={14} />
            {t('surveys.publicLink.add')}
          </Button>
        )
      }
    >
      {body()}
      <AnamneseDialog open={isAdding} surveyId={surveyId} onClose={() => setAdding(false)} />
      {shownLink && (
        <Dialog
          open
          size="wide"
          title={t('surveys.anamnese.dialog.titleResult')}
          onClose={() => setShownLink(undefined)}
        >
          <ResultStep link={shownLink} onDone={() => setShownLink(undefined)} />
        </Dialog>
      )}
    </SideSection>
  );
}
