/*
 * Supplies the English and German wording for a client's surveys: the panel, its rows, the assign
 * dialog and copying from another client. `companyList.noMatch` is also shown by the survey list
 * page when its filters find nothing.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `panel.submit` has one label for each way to assign: from a template, newly written or copied.
 * `panel.deleteMessage` differs from the message in the list's words: it speaks of completion
 * rates and the calendar, not of public links. Both begin with the nested text `common.recycled`.
 * The message quotes the label of `row.deactivate`, so change the two together, in both languages.
 */
export const words = {
  surveys: {
    panel: {
      assign: ['Assign survey', 'Fragebogen zuweisen'],
      dialogTitle: ['Assign a survey', 'Einen Fragebogen zuweisen'],
      submit: {
        template: ['Assign', 'Zuweisen'],
        create: ['Create survey', 'Fragebogen erstellen'],
        copy: ['Copy survey', 'Fragebogen kopieren'],
      },
      createFailed: [
        'The survey could not be assigned.',
        'Der Fragebogen konnte nicht zugewiesen werden.',
      ],
      emptyDesc: [
        'Assign a template, or write a survey just for this client.',
        'Weise eine Vorlage zu oder schreibe einen Fragebogen nur für diesen Klienten.',
      ],
      replacement: ['Survey for this day', 'Fragebogen für diesen Tag'],
      chooseReplacement: ['Choose a survey', 'Fragebogen wählen'],
      deleteMessage: [
        '$t(common.recycled) It no longer counts for the completion rates. Its answers stay in the calendar. “Deactivate” keeps the rates, too.',
        '$t(common.recycled) Er zählt nicht mehr für die Antwortquoten. Die Antworten bleiben im Kalender. „Deaktivieren“ behält auch die Quoten.',
      ],
    },
    row: {
      isOff: ['Switched off', 'Ausgeschaltet'],
      activate: ['Activate', 'Aktivieren'],
      deactivate: ['Deactivate', 'Deaktivieren'],
      viewResponses: ['View responses', 'Antworten ansehen'],
      editSurvey: ['Edit survey', 'Fragebogen bearbeiten'],
      deleteSurvey: ['Delete survey', 'Fragebogen löschen'],
    },
    companyList: {
      noMatch: ['No survey matches.', 'Kein Fragebogen passt.'],
    },
    copyTab: {
      pickClient: ['Choose a client', 'Klient wählen'],
      selectSurvey: ['Survey', 'Fragebogen'],
      noClientSurveys: ['This client has no surveys.', 'Dieser Klient hat keine Fragebögen.'],
    },
  },
} satisfies Words;
