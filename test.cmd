@rem Runs every check on Windows. "test NAME" runs those whose name holds NAME.
@setlocal
@set name=%~1
@if not defined name set name=Strovia.Tests
@dotnet test "%~dp0tests" -c Release --nologo --tl:off -v q -p:TreatWarningsAsErrors=true --logger "console;verbosity=minimal" --filter "FullyQualifiedName~%name%" -- RunConfiguration.TreatNoTestsAsError=true
