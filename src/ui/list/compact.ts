import { createContext } from 'preact';
import { useContext } from 'preact/hooks';

/** Whether a row is rendered in the sheet of selected rows. Cards leave out their facts and actions there. */
export const CompactContext = createContext(false);

/** For rows that leave out further details in the sheet of selected rows. */
export const useCompact = (): boolean => useContext(CompactContext);
