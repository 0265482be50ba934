/*
 * Lays out the settings that belong to a survey as a whole: its description, its recurrence with a
 * time of day, and its public link. Nothing is stored here. Each field reports a partial draft
 * through onChange, and the owner is expected to merge it. Props not named in the signature travel
 * on to PublicLinkPanel as links.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Textarea } from '@/components/ui';
import { RRuleEditor } from '@/components/ui/rrule/rrule-editor';
import { type SurveyDraft, timeOf, withTime } from '../../lib/survey-draft';
import { PublicLinkPanel, type PublicLinkPanelProps } from '../links/public-link-panel';
import { SideSection } from './side-section';

interface SurveySettingsProps
  extends PublicLinkPanelProps,
    Pick<SurveyDraft, 'description' | 'recurrence' | 'time'> {
  /** The recurrence counts from here; null for today. */
  firstDay: string | null;
  dates: string;
  onChange: (part: Partial<SurveyDraft>) => void;
}

/**
 * The memo compares props one by one, so it spares a render only if the parent keeps onChange and
 * the other props identical. Time and recurrence are read together by timeOf and written together
 * by withTime, and a cleared time field arrives as an empty string and is passed on as null.
 */
export const SurveySettings = memo(
  ({ description, recurrence, time, firstDay, dates, onChange, ...links }: SurveySettingsProps) => {
    const { t } = useTranslation();
    return (
      <>
        <SideSection title={t('surveys.builder.survey')}>
          {links.isTemplate && (
            <p className="text-2xs text-foreground-muted">
              {t('surveys.builder.clientsKeepCopies')}
            </p>
          )}
          <Textarea
            rows={2}
            label={t('surveys.fields.description')}
            placeholder={t('surveys.fields.descriptionPlaceholder')}
            value={description}
            onChange={({ target }) => onChange({ description: target.value })}
          />
          <RRuleEditor
            compact
            collapsible
            value={recurrence}
            dtstart={firstDay}
            dates={dates}
            onChange={(rule) => onChange({ recurrence: rule })}
            scheduledTime={timeOf({ recurrence, time })}
            onScheduledTimeChange={(next) => onChange(withTime(recurrence, next || null))}
          />
        </SideSection>
        <PublicLinkPanel {...links} />
      </>
    );
  },
);
