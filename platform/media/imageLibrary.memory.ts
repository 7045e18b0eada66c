/*
 * Answers requests for pictures and videos in unit tests from one queue, `nextPicks`, which single
 * picks empty from the front. Permissions are granted.
 */
import type { PickedMedia } from './imageLibrary';

/** What the person takes or picks next in a test. Without any, they cancel. */
export const nextPicks: PickedMedia[] = [];

const pick = async (): Promise<PickedMedia | null> => nextPicks.shift() ?? null;

/**
 * Takes the whole queue at once and leaves it empty, whatever limit the caller passes.
 */
export const pickImages = async (): Promise<PickedMedia[]> => nextPicks.splice(0);
export const pickVideos = pickImages;
export const pickImage = pick;
export const pickVideo = pick;
export const lighten = async (photo: PickedMedia) => photo;
export const pickMedia = pick;
export const pickPortrait = pick;
export const takePhoto = pick;
export const takeFilm = pick;
export const documentSide = 2560;
export const requestPhotoPermission = async (): Promise<boolean> => true;
export const requestLibraryPermission = async (): Promise<boolean> => true;
