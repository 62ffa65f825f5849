/*
 * Checks how picture addresses become file names and how they are compared; both leave out what
 * follows the question mark.
 */
import { fileNameOf, isSameFile } from './photo-file';

it.each([
  ['file:///data/cache/photo-17.jpeg?t=1718000000000', 'photo-17.jpeg'],
  ['blob:http://localhost/0b1f-22', '0b1f-22.jpg'],
])('the file of %s is %s', (url, name) => expect(fileNameOf(url)).toBe(name));

it('a retaken picture can replace the file of the first', () => {
  expect(isSameFile('file:///a/photo.jpg?t=1', 'file:///a/photo.jpg?t=2')).toBe(true);
  // Equal times do not help where the paths differ.
  expect(isSameFile('file:///a/photo.jpg?t=1', 'file:///a/photo-1.jpg?t=1')).toBe(false);
});
