import type { DataContext } from './demo-data';

const LIBRARY = {
  'Training verstehen': {
    'Sauber heben': {
      Grundlagen: ['Warum Technik zählt', 'Atmung und Spannung'],
      Kniebeuge: ['Stand und Tiefe', 'Häufige Fehler'],
    },
    'Erholung planen': { Schlaf: ['Wie viel ist genug?', 'Abendroutine'] },
  },
  'Ernährung im Alltag': {
    'Eiweiß leicht gemacht': { Einkauf: ['Zehn gute Quellen'], Küche: ['Drei schnelle Gerichte'] },
  },
} as const;

const text = (title: string) =>
  `## ${title}\n\nKurz und praktisch: **ein Schritt** nach dem anderen.\n\n- Lies den Abschnitt\n- Probiere ihn heute aus\n- Schreib auf, was dir auffällt\n`;

/** The course library, who was given which course, and how far they have come. */
export function fill({ seed, add, people }: DataContext): void {
  const at = seed.instant(-160);
  const courses: { id: string; lessons: string[] }[] = [];
  for (const [category, content] of Object.entries(LIBRARY)) {
    const category_id = seed.id('kb-category', category);
    add(
      'kb_categories',
      {
        id: category_id,
        title: category,
        description: null,
        is_public: true,
        sort_order: courses.length,
      },
      at,
    );
    for (const [sort_order, [course, modules]] of Object.entries(content).entries()) {
      const course_id = seed.id('kb-course', course);
      add(
        'kb_courses',
        {
          id: course_id,
          category_id,
          title: course,
          description: null,
          is_public: true,
          is_course: true,
          require_linear_progress: false,
          sort_order,
        },
        at,
      );
      const lessons: string[] = [];
      for (const [module_order, [module, titles]] of Object.entries(modules).entries()) {
        const module_id = seed.id('kb-module', course, module);
        add(
          'kb_modules',
          { id: module_id, course_id, title: module, sort_order: module_order },
          at,
        );
        for (const [lesson_order, title] of (titles as readonly string[]).entries()) {
          const id = seed.id('kb-lesson', course, title);
          add(
            'kb_lessons',
            { id, module_id, title, content_markdown: text(title), sort_order: lesson_order },
            at,
          );
          lessons.push(id);
        }
      }
      courses.push({ id: course_id, lessons });
    }
  }
  for (const [index, client] of people.clients
    .filter(({ active }) => active)
    .slice(0, 12)
    .entries()) {
    const course = courses[index % courses.length];
    if (!course) continue;
    add(
      'kb_assignments',
      {
        id: seed.id('kb-assignment', index),
        course_id: course.id,
        assigned_to: client.id,
        assigned_by: client.trainerId,
      },
      seed.instant(-30),
    );
    for (const [place, lesson_id] of course.lessons.slice(0, index % 4).entries()) {
      const completed_at = seed.instant(-20 + place * 3, 19);
      add(
        'kb_progress',
        { id: seed.id('kb-progress', index, place), user_id: client.id, lesson_id, completed_at },
        completed_at,
      );
    }
  }
}
