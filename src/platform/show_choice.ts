/**
 * Shows a dialog with one button for each choice, and resolves to the value of the tapped button. The last button must be
 * the one that cancels: Escape has the same effect.
 */
export function showChoice<Value>(title: string, choices: Readonly<Record<string, Value>>): Promise<Value> {
  const dialog = document.createElement('dialog');
  dialog.setAttribute('aria-label', title);
  dialog.style.cssText =
    'margin: auto; padding: 24px; width: 240px; border: 0; border-radius: 16px; background: #20242c; color: #fff; text-align: center';
  dialog.append(title);
  document.body.append(dialog);
  return new Promise((done) => {
    const leave = (value: Value) => {
      dialog.remove();
      done(value);
    };
    for (const [label, value] of Object.entries(choices)) {
      const button = document.createElement('button');
      button.style.cssText =
        'display: block; width: 100%; margin-top: 12px; padding: 12px; border-radius: 10px; background: #3a404c; color: #fff';
      button.textContent = label;
      button.onclick = () => leave(value);
      dialog.append(button);
    }
    dialog.onkeydown = (event) => event.stopPropagation(); // otherwise, Escape would close a dialog of the app below
    dialog.oncancel = () => leave(Object.values(choices).at(-1)!);
    dialog.showModal();
  });
}
