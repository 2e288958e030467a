import type { Recording } from '../../platform/video';
import { createStore } from '../../ui/create-store';

/** The recording of the playback that runs now. */
export const recorderStore = createStore<{ recording: Recording | null }>(() => ({ recording: null }));
