/** As if the user had pressed for it: what comes by itself stands aside. */
export function inUsersTurn<Result>(act: () => Result): Result {
  const button = document.body.appendChild(document.createElement('button'));
  let result: Result | undefined;
  button.addEventListener('click', () => {
    result = act();
  });
  button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
  button.remove();
  return result as Result;
}
