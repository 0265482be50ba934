/*
 * Holds the texts of the voice and the video recorder, as pairs of English and German in that
 * order. What both recorders say while recording stands under recorder, and the rest is separate
 * because the advice differs: without a camera a video file can be chosen instead, while without a
 * microphone there is no such way out. The errors of both have the same five keys, which are the
 * kinds of failure that a recorder can name.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * VoiceRecorder builds its key from the kind of error, as in chat.voice.errors.busy, so these keys
 * must match the kinds exactly. The placeholder {{limit}} has to stay in both languages, since
 * VideoRecorder fills it with the size limit in MiB.
 */
export const words = {
  chat: {
    recorder: {
      recording: ['Recording', 'Aufnahme'],
      start: ['Start recording', 'Aufnahme starten'],
      stop: ['Stop recording', 'Aufnahme beenden'],
      discard: ['Discard recording', 'Aufnahme verwerfen'],
    },
    voice: {
      title: ['Voice recorder', 'Sprachaufnahme'],
      record: ['Record a voice message', 'Sprachnachricht aufnehmen'],
      errors: {
        denied: [
          'The microphone is blocked. Allow it in your system’s privacy settings.',
          'Das Mikrofon ist gesperrt. Erlaube es in den Datenschutzeinstellungen deines Systems.',
        ],
        'no-device': ['No microphone was found.', 'Es wurde kein Mikrofon gefunden.'],
        busy: [
          'Another program is using the microphone. Close it and try again.',
          'Ein anderes Programm verwendet das Mikrofon. Schließe es und versuche es erneut.',
        ],
        unsupported: [
          'This microphone can’t be used for recording.',
          'Mit diesem Mikrofon ist keine Aufnahme möglich.',
        ],
        unknown: ['Nothing could be recorded.', 'Es konnte nichts aufgenommen werden.'],
      },
    },
    video: {
      title: ['Video recorder', 'Videoaufnahme'],
      record: ['Record a video message', 'Videonachricht aufnehmen'],
      attachFile: ['Choose a video', 'Video auswählen'],
      retake: ['Record again', 'Neu aufnehmen'],
      tooLarge: [
        'The video is larger than {{limit}} MB. Choose a shorter one.',
        'Das Video ist größer als {{limit}} MB. Wähle ein kürzeres.',
      ],
      containerWarning: [
        'Some phones can’t play WebM videos. MP4 plays everywhere.',
        'Manche Handys können WebM-Videos nicht abspielen. MP4 läuft überall.',
      ],
      errors: {
        denied: [
          'A video needs a camera and a microphone. Connect both, and allow them in your system’s privacy settings.',
          'Ein Video braucht Kamera und Mikrofon. Schließ beide an und erlaube sie in den Datenschutzeinstellungen deines Systems.',
        ],
        'no-device': [
          'No camera was found. You can choose a video file instead.',
          'Es wurde keine Kamera gefunden. Du kannst stattdessen eine Videodatei auswählen.',
        ],
        busy: [
          'Another program is using the camera. Close it and try again.',
          'Ein anderes Programm verwendet die Kamera. Schließe es und versuche es erneut.',
        ],
        unsupported: [
          'This video format is not supported. Choose an MP4, MOV or WebM file.',
          'Dieses Videoformat wird nicht unterstützt. Wähle eine MP4-, MOV- oder WebM-Datei.',
        ],
        unknown: ['The camera could not be started.', 'Die Kamera konnte nicht gestartet werden.'],
      },
    },
  },
} satisfies Words;
