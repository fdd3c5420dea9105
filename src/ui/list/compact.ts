import { createContext } from 'preact';
import { useContext } from 'preact/hooks';

/** Whether a row is rendered in the sheet of selected rows. Cards leave out their facts and actions there. */
export const CompactContext = createContext(false);

/** Returns whether the row is rendered in the sheet of selected rows. Rows can leave out further details there. */
export const useCompact = (): boolean => useContext(CompactContext);
