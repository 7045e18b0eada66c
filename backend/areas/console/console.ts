import type { Area } from '../area';
import { samplesPanel } from './samplesPanel';

export const staffConsole: Area = { panels: [samplesPanel] };
