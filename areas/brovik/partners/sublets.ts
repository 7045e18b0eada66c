import { type BrovikSublet, listSubletsForBusiness } from '../records/work/sublets';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import { newestNotice, subletNotices } from './subletNotices';

/** Work that the business has given to others, or taken over from them. */
export const sublets = slice('sublets', () => ({ sublets: [] as BrovikSublet[] }), ['sublets']);

export const subletsLoader = loader({
  what: 'authoritative Sublet',
  inputs: (workspace) =>
    frame.of(workspace).workspaceMode === 'business' && [newestNotice(subletNotices.of(workspace))],
  load: ({ me }) => listSubletsForBusiness(me),
  take: (workspace, loaded) => sublets.change(workspace, { sublets: loaded }),
  failure: 'Your Sublets could not be loaded.',
});
