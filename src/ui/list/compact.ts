import { createContext } from 'preact';
import { useContext } from 'preact/hooks';

/** True where the selected rows are listed. There a row only says which it is: its card leaves out facts and actions. */
export const CompactContext = createContext(false);

/** For rows that have more to leave out. */
export const useCompact = (): boolean => useContext(CompactContext);
