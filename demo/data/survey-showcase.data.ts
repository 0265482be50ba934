/*
 * Adds a questionnaire that tries out many element types, one client's answered copy of it, and an
 * old onboarding template marked as deleted. `fill` builds the form first, which also registers
 * its three media files, then puts the same form object into the template and into the client's
 * survey, and a snapshot of it into the response. Choice values are numbered by position, so the
 * stored answers depend on the order in which the form lists its choices.
 */
import type {
  ContentBlockMetadata,
  FormSchema,
  Question,
  QuestionType,
} from '@shared/surveys/form-schema';
import { snapshotOf } from '../intake/form-snapshot';
import { squat } from '../media/drawings';
import type { MediaFile } from '../media/media-files';
import { onePagePdf } from '../media/one-page-pdf';
import { jpegOf, squatClip } from '../media/rendering';
import type { DataContext } from './demo-data';
import { START } from './surveys.data';

const NAME = 'Bewegungscheck';

/**
 * The name doubles as the id and is the key under which an answer is stored, so it has to be
 * unique within the form. `more` is spread last and would win over the four base fields.
 */
const ask = (
  name: string,
  type: QuestionType,
  title: string,
  more: Partial<Question> = {},
): Question => ({ id: name, name, type, title, ...more });

/**
 * Values come from the position, not from the text: `choices('Laufen', 'Radfahren', 'Schwimmen')`
 * yields `option_1` to `option_3`. Inserting or reordering a choice changes what the stored
 * answers mean.
 */
const choices = (...texts: string[]) => ({
  choices: texts.map((text, index) => ({ value: `option_${index + 1}`, text })),
});

const showing = (content: ContentBlockMetadata) => ({ metadata: { content } });

function formOf({ seed, addFile, people }: DataContext): FormSchema {
  // Registers the file and returns the reference to it, so that the content block and the file
  // share one id. The id depends on the file name alone, so each file of the form needs its own
  // name.
  function file(fileName: string, mimeType: string, bytes: MediaFile['bytes']) {
    const id = seed.id('survey-file', fileName);
    addFile({
      id,
      ownerId: people.owner.id,
      name: fileName,
      type: mimeType,
      bytes,
    });
    return { mediaItemId: id, fileName, mimeType };
  }
  // Wrapped in a function, so the picture is drawn when `bytes` is called and not while the form
  // is being built.
  const picture = file('Kniebeuge.jpg', 'image/jpeg', () => jpegOf(squat(1)));
  const clip = file('Kniebeuge.webm', 'video/webm', squatClip);
  const guide = file(
    'Anleitung.pdf',
    'application/pdf',
    onePagePdf(['Bewegungscheck', 'Von der Seite filmen, drei Wiederholungen.']),
  );
  const contact = [
    ask('email', 'email', 'E-Mail für die Auswertung'),
    ask('profile', 'url', 'Dein Laufprofil im Netz'),
    ask('day', 'date', 'Wunschtermin'),
  ];
  // The second page hangs on the `pain` switch of the first through the question's name in
  // `visibleIf`. Renaming that question means changing the condition and the answers too.
  return {
    version: '1.0.0',
    id: 'movement-check',
    title: NAME,
    description: 'Damit dein Plan zu deinem Körper passt.',
    pages: [
      {
        id: 'page-1',
        title: 'Über dich',
        elements: [
          ask(
            'welcome',
            'content_text',
            'Begrüßung',
            showing({ text: 'Nimm dir **zehn Minuten** Zeit.' }),
          ),
          ask('job', 'text', 'Was arbeitest du?', { required: true }),
          ask('hours', 'number', 'Wie viele Stunden sitzt du am Tag?'),
          ask(
            'sports',
            'checkbox',
            'Welchen Sport machst du?',
            choices('Laufen', 'Radfahren', 'Schwimmen'),
          ),
          ask('place', 'dropdown', 'Wo trainierst du?', choices('Im Studio', 'Zu Hause')),
          ask('pain', 'switch', 'Hast du Schmerzen bei Bewegung?'),
          { id: 'contact', type: 'panel', name: 'contact', title: 'Kontakt', elements: contact },
        ],
      },
      {
        id: 'page-2',
        title: 'Schmerzen',
        visibleIf: '{pain} = true',
        elements: [
          ask('region', 'autocomplete', 'Wo tut es weh?', choices('Knie', 'Rücken', 'Schulter')),
          ask('intensity', 'slider', 'Wie stark?', { min: 0, max: 10, step: 1 }),
          ask('history', 'textarea', 'Seit wann, und wobei?'),
        ],
      },
      {
        id: 'page-3',
        title: 'Kniebeuge',
        elements: [
          ask(
            'picture',
            'content_image',
            'Tiefste Position',
            showing({ ...picture, caption: 'Die Fersen bleiben am Boden.' }),
          ),
          ask('clip', 'content_video', 'So geht es', showing(clip)),
          ask('guide', 'content_pdf', 'Anleitung', showing(guide)),
          ask('warning', 'html', 'Wichtig', { html: 'Brich ab, wenn etwas *schmerzt*.' }),
          ask('depth', 'radio', 'Wie tief kommst du?', choices('Ganz tief', 'Bis zur Hälfte')),
          ask('ease', 'rating', 'Wie leicht fiel es dir?', { rateMin: 1, rateMax: 5 }),
          ask('video', 'file', 'Dein Video'),
          ask('remarks', 'richtext', 'Was sollen wir noch wissen?'),
        ],
      },
    ],
    settings: { autosave: true },
  };
}

/**
 * Keys are question names. `pain` is false, so the condition of the second page fails and its
 * three questions have no answer here. A checkbox takes a list: `option_1` and `option_3` are
 * Laufen and Schwimmen.
 */
const ANSWERS = {
  job: 'Architektin',
  hours: 8,
  sports: ['option_1', 'option_3'],
  place: 'option_1',
  pain: false,
  depth: 'option_2',
  ease: 4,
  remarks: 'Links bin ich **deutlich** unbeweglicher.',
};

/** A template with every kind of element, one client's answers to it, and an archived template. */
export function fill(context: DataContext): void {
  const { seed, add, people } = context;
  // Called once and kept, because building the form also registers its files; a second call would
  // register the same ids again.
  const configuration = formOf(context);
  // The fields that the template and the client's copy have in common. Only the copy gets a
  // contract, and only the template is active.
  const survey = { name: NAME, survey_type: 'custom', configuration, created_by: people.owner.id };
  add(
    'surveys',
    {
      id: seed.id('survey-template', NAME),
      ...survey,
      description: 'Vor dem ersten Plan, mit Video der Kniebeuge.',
      is_active: true,
    },
    seed.instant(-120),
  );

  const archived = {
    name: 'Startfragebogen (alt)',
    survey_type: 'onboarding',
    configuration: START,
    is_active: false,
  };
  add(
    'surveys',
    {
      id: seed.id('survey-template', archived.name),
      ...archived,
      created_by: people.owner.id,
      deleted_at: seed.instant(-20),
    },
    seed.instant(-20),
  );

  // The slice holds one client at most, and with no clients the loop simply doesn't run.
  for (const { id: user_id, contractId, since } of people.clients.slice(0, 1)) {
    const survey_id = seed.id('survey', NAME, user_id);
    add(
      'surveys',
      { id: survey_id, ...survey, client_contract_id: contractId, is_active: false },
      seed.instant(since),
    );
    // The evening after the client's first day: with `since` at -30, this is day -29 at 19:05.
    const submitted_at = seed.instant(since + 1, 19, 5);
    // The snapshot keeps the questions next to the answers. 540,000 ms are nine minutes, close to
    // the ten that the welcome text asks for.
    add(
      'survey_responses',
      {
        id: seed.id('survey-response', NAME),
        survey_id,
        user_id,
        submitted_at,
        duration_ms: 540_000,
        answers: ANSWERS,
        metadata: { schema: snapshotOf(configuration) },
      },
      submitted_at,
    );
  }
}
