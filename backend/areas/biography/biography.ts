/*
 * Registers the biography area's routes and its panel with the backend. Four registrars get the
 * same answer function and backend, and each adds its own routes.
 */
import type { Area } from '../area';
import { answerAttestations } from './attestationRoutes';
import { biographyPanel } from './biographyPanel';
import { answerQuestionnaire } from './questionnaireRoutes';
import { answerReaders } from './readerRoutes';
import { answerStories } from './storyRoutes';

export const biography: Area = {
  answerPaths(answer, backend) {
    answerQuestionnaire(answer, backend);
    answerAttestations(answer, backend);
    answerStories(answer, backend);
    answerReaders(answer, backend);
  },

  panels: [biographyPanel],
};
