/** Shows a line with its text, or empties and hides it when there is none. */
export function showLine($line: JQuery, text = ''): void {
  // Written again, an alert would be read out again at every keystroke.
  if ($line.text() !== text) $line.text(text);
  $line.prop('hidden', !text);
}
