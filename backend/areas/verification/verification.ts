/*
 * Joins the routes for people with the panel for the office.
 */
import type { Area } from '../area';
import { officePanel } from './officePanel';
import { answerVerification } from './routes';

export const verification: Area = {
  answerPaths: answerVerification,
  panels: [officePanel],
};
