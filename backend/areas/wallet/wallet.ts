/*
 * Joins the wallet's routes, its panels and one payment provider, which the routes share with a
 * check of fundings that repeats every minute.
 */
import type { Area } from '../area';
import { checkFundings, warn } from './fundings';
import { heldMoneyPanel } from './heldMoneyPanel';
import { createProvider } from './provider';
import { walletPanel } from './walletPanel';
import { answerWallet } from './walletRoutes';

const minute = 60_000;

export const wallet: Area = {
  answerPaths(answer, backend) {
    const provider = createProvider(backend);
    answerWallet(answer, backend, provider);
    // `unref` lets the process end despite this timer. A failed check only reaches `warn`, and the
    // next one still runs.
    setInterval(() => void checkFundings(backend.database, provider).catch(warn), minute).unref();
  },
  panels: [walletPanel, heldMoneyPanel],
};
