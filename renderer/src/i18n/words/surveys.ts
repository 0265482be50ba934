/*
 * Names the types of surveys and the blocks from which one is built, English before German. The
 * keys of `toolbox` are identifiers in lower case, joined by underscores, and stay the same in
 * both languages.
 */
import type { Words } from '../catalogue';

/**
 * `satisfies` makes the compiler check every entry against `Words` while the exact keys remain
 * known, so code that derives types from this object would notice a renamed block. The labels can
 * be reworded freely, the keys can't.
 */
export const surveys = {
  type: {
    onboarding: ['Onboarding', 'Onboarding'],
    progress: ['Progress', 'Fortschritt'],
    satisfaction: ['Satisfaction', 'Zufriedenheit'],
    custom: ['Custom', 'Individuell'],
  },
  builder: {
    /** Kinds of questions, then those of blocks that only show something. */
    toolbox: {
      text: ['Short text', 'Kurzer Text'],
      textarea: ['Long text', 'Langer Text'],
      richtext: ['Formatted text', 'Formatierter Text'],
      email: ['E-mail', 'E-Mail'],
      url: ['Web address', 'Webadresse'],
      number: ['Number', 'Zahl'],
      date: ['Date', 'Datum'],
      radio: ['Single choice', 'Einfachauswahl'],
      dropdown: ['Drop-down list', 'Auswahlliste'],
      autocomplete: ['Searchable list', 'Durchsuchbare Liste'],
      checkbox: ['Multiple choice', 'Mehrfachauswahl'],
      rating: ['Rating', 'Bewertung'],
      slider: ['Slider', 'Schieberegler'],
      switch: ['Yes or no', 'Ja oder nein'],
      file: ['File upload', 'Datei-Upload'],
      html: ['Static text', 'Fester Text'],
      content_text: ['Text block', 'Textblock'],
      content_image: ['Image', 'Bild'],
      content_video: ['Video', 'Video'],
      content_pdf: ['PDF', 'PDF'],
    },
  },
} satisfies Words;
