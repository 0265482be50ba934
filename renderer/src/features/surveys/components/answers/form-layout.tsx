/*
 * Lays out a survey form as pages and nested panels, and leaves each question to the caller's
 * callback. The inline layout puts all pages below one another, while the paged one shows a single
 * page with chips to switch. A page that the evaluation reports as not visible can still be
 * opened, but it is dimmed and carries a note.
 */
import type { ElementNode, FormSchema, Page, Question } from '@shared/surveys/form-schema';
import type { SurveyEvaluation } from '@shared/surveys/survey-evaluation';
import { Fragment, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { UIcon } from '@/components/ui';
import { FilterChip, FilterChips } from '@/components/ui/filter-chips';
import { cn } from '@/lib/cn';

export interface FormLayoutProps {
  schema: FormSchema | null;
  evaluation: SurveyEvaluation;
  layout: 'inline' | 'paged';
  /**
   * Called for each element that isn't a panel, however deep it lies, so content blocks come
   * through here too. The flag speaks for the page, not for the question itself.
   */
  renderQuestion: (question: Question, isPageAsked: boolean) => ReactNode;
  className?: string | undefined;
}

/** A form's title, pages and panels. The caller renders the questions. */
export function FormLayout({
  schema,
  evaluation,
  layout,
  renderQuestion,
  className,
}: FormLayoutProps) {
  const { t } = useTranslation();
  // An index into schema.pages that matters in the paged layout only. It starts at the first page,
  // even if that page wasn't asked.
  const [current, setCurrent] = useState(0);
  // A null schema and one without pages both end here. The hooks stand above this return because
  // React needs the same hooks on each render.
  if (!schema?.pages.length)
    return <p className="text-foreground-muted">{t('surveys.form.noSchema')}</p>;
  const isPaged = layout === 'paged';
  // Each page keeps its own index, since the filter below changes positions: when only the third
  // page is shown, it comes first in the filtered list, but its index is still 2.
  const pages = schema.pages.map((page, index) => ({
    page,
    index,
    isAsked: evaluation.isPageVisible(index),
  }));

  return (
    <div className={cn('wrap-anywhere flex flex-col gap-6', className)}>
      <header className="empty:hidden">
        {schema.title && <h3 className="font-semibold text-sm">{schema.title}</h3>}
        {schema.description && <p className="text-foreground-muted">{schema.description}</p>}
      </header>
      {isPaged && pages.length > 1 && (
        <FilterChips>
          {pages.map(({ page, index, isAsked }) => (
            <span key={index} className={cn('flex', !isAsked && 'opacity-60')}>
              <FilterChip
                pressed={index === current}
                title={isAsked ? undefined : t('surveys.form.pageNotAsked')}
                onClick={() => setCurrent(index)}
              >
                {page.title || t('surveys.form.pageN', { number: index + 1 })}
              </FilterChip>
            </span>
          ))}
        </FilterChips>
      )}
      {pages
        .filter(({ index }) => !isPaged || index === current)
        .map(({ page, index, isAsked }) => (
          <PageBlock
            key={index}
            page={page}
            isAsked={isAsked}
            showTitle={isPaged || pages.length > 1}
          >
            <Elements
              elements={page.elements}
              render={(question) => renderQuestion(question, isAsked)}
            />
          </PageBlock>
        ))}
    </div>
  );
}

/**
 * The note about a skipped page stands outside the header, so it appears even for a page without a
 * title.
 */
function PageBlock({
  page,
  isAsked,
  showTitle,
  children,
}: {
  page: Page;
  isAsked: boolean;
  /**
   * False only for a single page in the inline layout, which then shows neither its title nor its
   * description.
   */
  showTitle: boolean;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  return (
    <section className={cn('flex flex-col gap-4', !isAsked && 'opacity-70')}>
      {showTitle && (page.title || page.description) && (
        <header className="border-hairline border-b pb-2">
          {page.title && <h4 className="font-semibold">{page.title}</h4>}
          {page.description && <p className="text-foreground-muted">{page.description}</p>}
        </header>
      )}
      {!isAsked && (
        <p className="flex items-center gap-2 text-foreground-muted">
          <UIcon name="eye-off" size={14} />
          {t('surveys.form.pageNotAsked')}
        </p>
      )}
      {children}
    </section>
  );
}

/**
 * Calls itself for each panel, so panels can nest. The same render function goes down with it, and
 * a question inside a panel therefore gets the flag of its page.
 */
function Elements({
  elements,
  render,
}: {
  elements: readonly ElementNode[];
  render: (question: Question) => ReactNode;
}) {
  return elements.map((element, position) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: ids may be missing, and the order is fixed here
    <Fragment key={position}>
      {element.type === 'panel' ? (
        <div className="flex flex-col gap-4 border-hairline border-l-2 pl-4">
          {element.title && (
            <h5 className="font-semibold text-2xs text-foreground-muted">{element.title}</h5>
          )}
          <Elements elements={element.elements} render={render} />
        </div>
      ) : (
        render(element)
      )}
    </Fragment>
  ));
}
