/*
 * Tests the logo's cache with a fake clock and a replaced fetch. The variable answer decides what
 * the branding address replies, and a request to another address counts as a picture download;
 * both kinds are recorded. Stored logos are not cleared between the tests here, so what the first
 * leaves behind can be the starting point of the second.
 */
import { files } from '@/platform/storage/files';
import { getCachedDashboardHeaderLogo, loadDashboardHeaderLogo } from './branding';

const day = 24 * 60 * 60 * 1000;
const fileOf = (name: string) => files.addressOf(`Orvanta/branding/${name}`);

/**
 * A function, because the body of a Response can be read only once.
 */
let answer: () => Response;
/**
 * When false, the download succeeds but brings an empty file, which counts as failed.
 */
let isPictureThere = true;
/**
 * The etag sent with each check; null stands for a request without one.
 */
let asked: (string | null)[] = [];
let downloads: string[] = [];

const branding =
  (version: number, url: string, status = 'Active') =>
  () =>
    Response.json(
      { branding: { version, status, dashboardHeaderLogoUrl: url } },
      { headers: { etag: `"v${version}"` } },
    );

beforeAll(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  globalThis.fetch = async (address, options) => {
    if (String(address).endsWith('/auth/app-branding')) {
      asked.push(new Headers(options?.headers).get('if-none-match'));
      return answer();
    }
    downloads.push(String(address));
    return new Response(isPictureThere ? 'picture' : '');
  };
});

beforeEach(() => {
  asked = [];
  downloads = [];
});

test('a logo is looked for once a day, and downloaded when it is new', async () => {
  answer = branding(1, 'https://cdn/logo.JPG?size=2');
  const first = fileOf('dashboard-v1.jpg');
  // Two calls at the same time share one check and one download.
  expect(await Promise.all([loadDashboardHeaderLogo(), loadDashboardHeaderLogo()])).toEqual([
    first,
    first,
  ]);
  expect(await loadDashboardHeaderLogo()).toBe(first);
  expect([asked, downloads]).toEqual([[null], ['https://cdn/logo.JPG?size=2']]);

  // After exactly one day the logo no longer counts as fresh.
  jest.advanceTimersByTime(day);
  answer = () => new Response(null, { status: 304 });
  expect(await loadDashboardHeaderLogo()).toBe(first);
  expect(await loadDashboardHeaderLogo()).toBe(first);
  // The 304 renewed the time of the check, so the second call asked nothing.
  expect([asked, downloads.length]).toEqual([[null, '"v1"'], 1]);

  // A gif is not among the known extensions, so the file is named png.
  answer = branding(2, 'https://cdn/new.gif');
  expect(await loadDashboardHeaderLogo(true)).toBe(fileOf('dashboard-v2.png'));
  expect(files.isReadable(first)).toBe(false);
});

test('the last logo stays through failures, until the server says that there is none', async () => {
  const known = await getCachedDashboardHeaderLogo();
  answer = () => Response.json({ error: 'busy' }, { status: 503 });
  expect(await loadDashboardHeaderLogo(true)).toBe(known);

  answer = branding(3, 'https://cdn/third.webp');
  isPictureThere = false;
  expect(await loadDashboardHeaderLogo(true)).toBe(known);
  isPictureThere = true;
  expect(await loadDashboardHeaderLogo(true)).toBe(fileOf('dashboard-v3.webp'));
  // The failed download left no etag behind, so this check asked for a full answer.
  expect(asked.at(-1)).toBeNull();

  // The status wins over the address: an inactive logo is dropped and its file deleted.
  answer = branding(4, 'https://cdn/third.webp', 'inactive');
  expect(await loadDashboardHeaderLogo(true)).toBe('');
  expect(files.isReadable(fileOf('dashboard-v3.webp'))).toBe(false);
});
