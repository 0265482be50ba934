/*
 * Shows a course as a list of modules with the lessons of each nested below it. Both levels are
 * drawn by KBList, which gets its own form, query and writes for each. A new row receives the id
 * of its parent on the way to the write, so that id needn't come from the form. A lesson's text
 * opens in place under its title.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, UIcon } from '@/components/ui';
import { useEntityWrites } from '@/hooks/use-entity';
import { cn } from '@/lib/cn';
import { useKbLanguage } from '../hooks/use-kb-language';
import { useKBLessonsByModule, useKBModulesByCourse } from '../hooks/use-knowledge-base';
import { draftScope } from '../lib/kb-draft-navigation';
import { kbContent, kbTitle } from '../lib/kb-rows';
import { InlineLessonForm, InlineModuleForm } from './inline-forms';
import { KBList } from './kb-list';
import { LessonMarkdown } from './lesson-markdown';

/** A course's modules, each with its lessons. */
export function CourseContent({ courseId }: { courseId: string }) {
  const { t } = useTranslation();
  const lang = useKbLanguage();
  const writes = useEntityWrites('kbModules');
  // Create alone is wrapped; the other writes pass through as they are. The course id comes after
  // the row's fields, so it wins over one that the row might carry. The draft scope repeats the
  // level and parent id that LessonsList gives its own list, so the two have to change together.
  return (
    <KBList
      level="modules"
      parentId={courseId}
      query={useKBModulesByCourse(courseId)}
      Form={InlineModuleForm}
      writes={{ ...writes, create: (row) => writes.create({ ...row, course_id: courseId }) }}
      empty={
        <EmptyState title={t('kb.empty.noModules')} description={t('kb.empty.noModulesBody')} />
      }
      renderRow={(module, controls) => (
        <div className="flex h-9 items-center gap-2 border-hairline border-b">
          <h3 title={kbTitle(module, lang)} className="truncate font-semibold">
            {kbTitle(module, lang)}
          </h3>
          {controls}
        </div>
      )}
      scopesIn={({ id }) => [draftScope('lessons', id)]}
      renderBelow={({ id }) => (
        <div className="pt-1 pb-4">
          <LessonsList moduleId={id} />
        </div>
      )}
    />
  );
}

/**
 * There is one instance for each module, each with its own state, so opening a lesson in one
 * module leaves an open lesson in another as it is.
 */
function LessonsList({ moduleId }: { moduleId: string }) {
  const lang = useKbLanguage();
  const writes = useEntityWrites('kbLessons');
  // One id rather than a flag for each row, so opening a lesson closes the one that was open. An
  // id whose lesson has gone matches no row and shows nothing.
  const [previewId, setPreviewId] = useState<string>();
  return (
    <KBList
      level="lessons"
      parentId={moduleId}
      query={useKBLessonsByModule(moduleId)}
      Form={InlineLessonForm}
      writes={{ ...writes, create: (row) => writes.create({ ...row, module_id: moduleId }) }}
      renderRow={(lesson, controls) => {
        const isOpen = lesson.id === previewId;
        // Used twice: the visible text is cut after two lines, and the tooltip still gives the
        // whole title.
        const title = kbTitle(lesson, lang);
        return (
          <>
            <div className="flex min-h-7 items-center gap-2">
              <button
                type="button"
                title={title}
                aria-expanded={isOpen}
                onClick={() => setPreviewId(isOpen ? undefined : lesson.id)}
                className="group flex min-w-0 flex-1 items-center gap-2 rounded-inner text-left"
              >
                <UIcon
                  name={isOpen ? 'chevron-down' : 'chevron-right'}
                  className="shrink-0 text-foreground-muted"
                />
                <span className="wrap-anywhere line-clamp-2">{title}</span>
                <UIcon
                  name="eye"
                  size={14}
                  className={cn(
                    'shrink-0',
                    isOpen
                      ? 'text-accent-ink'
                      : 'text-foreground-muted opacity-0 group-hover:opacity-100',
                  )}
                />
              </button>
              {controls}
            </div>
            {isOpen && (
              <LessonMarkdown
                markdown={kbContent(lesson, lang)}
                className="my-2 max-h-96 overflow-y-auto pl-6"
              />
            )}
          </>
        );
      }}
    />
  );
}
