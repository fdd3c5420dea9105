import { setMaxListeners } from 'node:events';

// A page can have many lists, and each list adds a listener to the signal of the page. Without this line, Node would print
// a warning.
setMaxListeners(100);
